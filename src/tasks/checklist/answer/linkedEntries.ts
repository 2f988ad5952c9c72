import { t } from '@/i18n/lang'
import { isRecord, toNumber } from '@/lib/wire'
import { quivoraIntent, type IntentResult } from '@/shell/intents/quivoraIntent'
import type { ChecklistApi } from '../engine/ChecklistApi'
import { checkpointBefore } from '../engine/order'
import type { EntryKind, LinkedEntry, QuestRecord, StoredChoice } from '../records'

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

/** Asks for the create form. Nothing when there is none for that kind, which the quest then says. */
function startForm(
  api: ChecklistApi,
  quest: QuestRecord,
  intentType: string,
  own: { type: string; link?: object },
) {
  const { subject } = api
  const categoryID = quest.meta.typeOption === 'custom' ? nodeOf(quest.meta.type) : undefined
  const infos = { zubID: subject.zubID, subject, categoryID, ...placeFor(api, quest), ...own }
  const intent = quivoraIntent.create(intentType, infos)
  if (quivoraIntent.handle(intent)) return intent.promise
  intent.reject('unhandled')
  quest.errors = [t('This kind of entry cannot be created in the app.', 'checklist')]
  return undefined
}

function linkTo(kind: EntryKind, result: IntentResult): LinkedEntry | undefined {
  if (kind === 'handover' && 'handover' in result && isRecord(result.handover))
    return { itemType: kind, itemID: toNumber(result.handover.ID) }
  if (!('event' in result) || !isRecord(result.event)) return undefined
  return { itemType: kind, itemID: toNumber(result.event.taskID), dayID: toNumber(result.event.dayID) }
}

/**
 * Opens the form of the entry that a negative answer calls for, and links the saved entry to the answer. The form
 * takes the place of the checklist's screen, so nothing here may depend on a component.
 */
export async function createEntryFromQuest(api: ChecklistApi, quest: QuestRecord): Promise<void> {
  const { createRepair, createEntry: kind } = quest.meta
  if (createRepair) void startForm(api, quest, 'createRepair', { type: 'REPAIR' })
  if (createRepair || !kind) return

  const { type: linkNature = null, taskID = null, dayID = null, taskGroupID = null } = api.subject
  const link = { linkNature, taskID, dayID, taskGroupID }
  try {
    const result = await startForm(api, quest, `create_${kind}`, { type: kind.toUpperCase(), link })
    const entry = result && linkTo(kind, result)
    if (entry) await api.amend(quest, { meta: { ...api.currentResp(quest).meta, ...entry } })
  } catch {
    // The form was left without saving, or only the link is missing.
  }
}
