import type { ChecklistRecord, QuestMeta } from '../records'
import { readChecklist, type WireChecklist } from '../wire'

function withoutBindings({ type, location, nfcID, smartTagID, ...meta }: QuestMeta): QuestMeta {
  return { ...meta, ...(type && { typeOption: 'none' }), ...(location && { locationOption: 'none' }) }
}

/** A deep copy. A clean one, for a new item, has no IDs and is bound to no category, place or tag. */
export function clone(source: WireChecklist, { cleanCopy }: { cleanCopy?: boolean } = {}): ChecklistRecord {
  const copy = readChecklist(source)
  if (!cleanCopy) return copy
  const { ID, formerChecklistID, quests, ...fields } = copy
  return {
    ...fields,
    quests: quests.map(({ ID, formerQuestID, ...quest }) => ({
      ...quest,
      meta: withoutBindings(quest.meta),
    })),
  }
}
