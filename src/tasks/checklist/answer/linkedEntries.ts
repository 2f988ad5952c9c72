import type { FollowingStep } from '@/common/unsent/followingSteps'
import { t } from '@/i18n/lang'
import { unlessRefused } from '@/core/http/refusals'
import { isRecord, toNumber } from '@/lib/wire'
import { quivoraIntent, type IntentResult } from '@/shell/intents/quivoraIntent'
import type { ChecklistApi } from '../engine/ChecklistApi'
import { answerQueue, itemOf, type NewAnswer } from '../engine/answerQueue'
import { checkpointBefore } from '../engine/order'
import type { ChecklistSubject, EntryKind, LinkedEntry, QuestRecord, StoredChoice } from '../records'

declare module '@/shell/intents/quivoraIntent' {
  interface IntentInfos {
    questAnswer?: QuestAnswer
  }
}

/** The negative answer that calls for an entry of that kind. */
export interface QuestAnswer {
  kind: EntryKind
  answer: NewAnswer
}

/** The chosen node, also while the option still is the bare ID that was stored, because its tree has not come. */
const nodeOf = (choice: StoredChoice | undefined) =>
  Array.isArray(choice) ? choice[0]?.ID : toNumber(choice) || undefined

function placeFor(api: ChecklistApi, quest: QuestRecord): { locationID?: number; locName?: string } {
  const { locationOption, location } = quest.meta
  if (locationOption === 'custom') return { locationID: nodeOf(location) }
  if (locationOption === 'task') return { locationID: api.defaultLocation?.ID }
  if (locationOption !== 'checkpoint') return {}

  const checkpoint = checkpointBefore(api.checklist.quests, quest)?.meta
  if (!Array.isArray(checkpoint?.location)) {
    return { locationID: nodeOf(checkpoint?.location), locName: checkpoint?.locExtra ?? undefined }
  }
  const places = checkpoint.location
  const freeTexts = places.filter(({ ID }) => !ID).map(({ name }) => name)
  return { locationID: places.findLast(({ ID }) => ID)?.ID, locName: freeTexts.join(' ') || undefined }
}

/** Opens the create form. When there is none for that kind, the quest says so. */
function startForm(
  api: ChecklistApi,
  quest: QuestRecord,
  intentType: string,
  own: { type: string; link?: object; questAnswer?: QuestAnswer },
): void {
  const { subject, assetID } = api
  const categoryID = quest.meta.typeOption === 'custom' ? nodeOf(quest.meta.type) : undefined
  const askedBy = `${itemOf(subject)} ${quest.ID}`
  const about = { zubID: subject.zubID, subject, assetID, ...placeFor(api, quest) }
  const infos = { ...about, categoryID, askedBy, ...own }
  const intent = quivoraIntent.create(intentType, infos)
  if (quivoraIntent.handle(intent)) return
  intent.reject('unhandled')
  quest.errors = [t('This kind of entry cannot be created in the app.', 'checklist')]
}

function entryIn(kind: EntryKind, result: IntentResult): LinkedEntry | undefined {
  if (kind === 'handover' && 'handover' in result && isRecord(result.handover))
    return { itemType: kind, itemID: toNumber(result.handover.ID) }
  if (!('event' in result) || !isRecord(result.event)) return undefined
  return { itemType: kind, itemID: toNumber(result.event.taskID), dayID: toNumber(result.event.dayID) }
}

/** How to read the checklists that an item has by now, by the base of their requests. */
export type ChecklistReaders = Partial<
  Record<string, (subject: ChecklistSubject) => Promise<(ChecklistApi | undefined)[]>>
>

/**
 * As the server has it by now: it may have got a note since, or have been changed. Nothing if the quest or its item is gone, of
 * which nobody who has only made an entry has to hear.
 */
async function presentAnswer(answer: NewAnswer, readers: ChecklistReaders): Promise<NewAnswer | undefined> {
  const { item, apiBase, questName, response, context } = answer
  const present = await unlessRefused(readers[apiBase]?.(context.item) ?? Promise.resolve([]))
  const api = present?.find((one) => one && itemOf(one.subject) === item)
  if (!api) return present && answer
  const quest = api.successorOf(response.questID, questName)
  return quest ? api.answerToNote(quest) : undefined
}

/** Notes the saved entry at the answer, which waits on the phone if the server cannot take it now. */
export const answerStep = (readers: ChecklistReaders): FollowingStep<QuestAnswer> => ({
  async run({ kind, answer }, result) {
    const entry = entryIn(kind, result)
    const present = entry && (await presentAnswer(answer, readers))
    if (present) await answerQueue.link(present, entry)
  },
})

/** Opens the form of the entry that a negative answer calls for. The saved entry is linked to the answer. */
export function createEntryFromQuest(api: ChecklistApi, quest: QuestRecord): void {
  const { createRepair, createEntry: kind } = quest.meta
  if (createRepair) startForm(api, quest, 'createRepair', { type: 'REPAIR' })
  if (createRepair || !kind) return

  const { type: linkNature = null, taskID = null, dayID = null, taskGroupID = null } = api.subject
  startForm(api, quest, `create_${kind}`, {
    type: kind.toUpperCase(),
    link: { linkNature, taskID, dayID, taskGroupID },
    questAnswer: { kind, answer: api.answerToNote(quest) },
  })
}
