import type { ChecklistRecord, QuestMeta, StoredChoice } from '../records'
import { isFilled } from './validation'

const choiceOf = (stored: StoredChoice | undefined, text?: string): string[] =>
  Array.isArray(stored)
    ? stored.map(({ ID, name }) => String(ID ?? name))
    : [stored, text].filter(Boolean).map(String)

/** The same before and after the stored options have been turned into picker values. */
const settled = ({ location, locExtra, type, createRepair, createEntry, ...meta }: QuestMeta) => ({
  ...meta,
  location: choiceOf(location, locExtra),
  type: choiceOf(type),
  createEntry: createRepair ? 'repair' : createEntry,
})

/** What the member has written into a checklist, to be compared. */
export function contentsOf({ quests, ...list }: ChecklistRecord): unknown[] {
  const { title = '', fixedOrder, flags = [], transferResponses } = list
  const written = quests
    .filter(isFilled)
    .map(({ quest, questType, response, meta }) => [quest, questType, response, settled(meta)])
  return written.length ? [title, fixedOrder === true, flags, transferResponses !== false, ...written] : []
}
