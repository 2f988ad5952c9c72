import type { ChecklistRecord, QuestMeta, QuestRecord, StoredChoice } from '../records'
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

const written = ({ quest, questType, response, meta }: QuestRecord) => [
  quest,
  questType,
  response,
  settled(meta),
]

export const isSameQuest = (one: QuestRecord, other: QuestRecord): boolean =>
  JSON.stringify(written(one)) === JSON.stringify(written(other))

/** What the member has written into a checklist, to be compared. */
export function contentsOf({ quests, ...list }: ChecklistRecord): unknown[] {
  const { title = '', fixedOrder, flags = [], transferResponses } = list
  const filled = quests.filter(isFilled).map(written)
  return filled.length ? [title, fixedOrder === true, flags, transferResponses !== false, ...filled] : []
}
