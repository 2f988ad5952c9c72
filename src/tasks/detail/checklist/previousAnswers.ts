import { ajax } from '@/core/http/ajax'
import { user } from '@/core/session/user'
import { formatDate } from '@/lib/dates/format'
import { DAY } from '@/lib/dates/units'
import { toList, toNumber } from '@/lib/wire'
import { setting } from '@/platform/settings'
import type { ChecklistApi } from '../../checklist/engine/ChecklistApi'
import { readResponse } from '../../checklist/wire'
import type { TaskKey, TaskRecord } from '../../item/taskRecord'
import { entriesOf, tasksApi, type ListingAnswer } from '../../item/tasksApi'

const dayText = (stamp: number) => formatDate(new Date(stamp * 1000), 'dd.MM.yyyy')

const carriesOver = (categoryID: number) =>
  categoryID > 0 && setting('VITE_ANSWER_CARRY_OVER_CATEGORIES').split(',').map(Number).includes(categoryID)

/** The item of the same category and place that was worked on before this one, where answers are carried over. */
export async function findLastTask(item: TaskRecord): Promise<TaskRecord | undefined> {
  const { categoryID, locationID, deadline } = item
  if (!carriesOver(categoryID)) return undefined
  const answer = await ajax<ListingAnswer>('tasks2.json').post({
    categoryID,
    locationID,
    showDone: 1,
    showExpired: '0',
    periodStart: dayText(deadline - 7 * DAY),
    periodEnd: dayText(deadline + DAY),
  })
  return entriesOf(answer)?.findLast(
    (entry) => ['inProcess', 'done'].includes(entry.stateString) && entry.deadline < deadline,
  )
}

/** Copies the earlier item's values and notes to the quests at the same positions, leaving those unticked. */
export async function loadPrevCheckpoints(lastTask: TaskKey, currentApi: () => ChecklistApi): Promise<void> {
  const { event } = await tasksApi.detail(lastTask)
  const quests = toList(event.attachements.find(({ role }) => role === 'checklist')?.item?.quests)

  for (const { questID, response, comment } of toList(event.clResponses).map(readResponse)) {
    const api = currentApi()
    const position = toNumber(quests.find(({ ID }) => toNumber(ID) === questID)?.pos)
    const quest = api.getQuestByIndex(position - 1)
    if (!quest || quest.questType === 'headline' || api.getResponsesByQuest().has(quest.ID)) continue
    // An answer that fails is queued, or its quest says why not.
    await api.respond({ state: 'unset', response, comment, userID: user.get().ID }, quest).catch(() => null)
  }
}
