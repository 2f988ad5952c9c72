import type { Demo } from '../state'
import { samples, type SampleName } from './samples'
import {
  answerable,
  checklistOf,
  checklistsOf,
  instanceOf,
  storeChecklist,
  type Owner,
  type Quest,
} from './store'

/** Stores one of the sample checklists. Gives its ID. */
export function seedChecklist(demo: Demo, name: SampleName): number {
  const fields = structuredClone(samples[name])
  return storeChecklist(demo, { title: '', mode: 'alone', fixedOrder: false, flags: [], ...fields }).ID
}

function plausibleValue({
  response,
  meta: { selectOptions, numberMin = 80, numberMax = 84 },
}: Quest): string {
  if (response === 'number') return String((Number(numberMin) + Number(numberMax)) / 2)
  if (response === 'select' && Array.isArray(selectOptions)) return String(selectOptions[0])
  return response === 'required' ? '500' : ''
}

/** Has a member tick off the first quests, all unless `count` is given, a minute apart and ending at `time`. */
export function seedAnswers(
  demo: Demo,
  checklistID: number,
  owner: Owner,
  { userID, time, count }: { userID: number; time: number; count?: number },
): void {
  const checklist = checklistOf(demo, checklistID)
  const quests = checklist ? answerable(checklist).slice(0, count) : []
  checklistsOf(demo).answers.push(
    ...quests.map((quest, index) => ({
      instance: instanceOf(owner),
      questID: quest.ID,
      userID,
      activeUserID: userID,
      state: 'done' as const,
      response: plausibleValue(quest),
      comment: '',
      createTime: time - (quests.length - 1 - index) * 60,
      meta: {},
    })),
  )
}
