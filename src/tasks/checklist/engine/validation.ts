/*
 * Decides whether a checklist can be saved and gathers all reasons against it, without stopping at
 * the first. The checks also write to the quests: they set or clear the error marks and normalise
 * the limits, so a call changes the record it is given.
 */
import { mark } from '@/i18n/lang'
import { parseDecimal } from '@/lib/decimal'
import { chosenOf, type ChecklistRecord, type QuestRecord } from '../records'

export type ChecklistError = 'NO_TITLE' | 'NO_MODE' | 'NO_QUESTS' | 'DOUBLE_SELECT_ENTRY' | 'MIN_MAX_ERR'

/**
 * Max comes last, so its complaint is the one that stays when both limits are wrong.
 */
const LIMITS = [
  ['numberMin', mark('Min has to be a number!', 'checklist')],
  ['numberMax', mark('Max has to be a number!', 'checklist')],
] as const

/** An editor that was emptied leaves paragraphs and line breaks behind. */
export function hasText({ quest }: QuestRecord): boolean {
  // "<p><br></p>" becomes empty and has no text, while a single space left between the tags counts
  // as text.
  return quest.replace(/<p[^>]*>|<\/p>|<br ?\/?>/gi, '') !== ''
}

export function hasLocation({ meta: { location } }: QuestRecord): boolean {
  // An emptied picker leaves [], which is truthy, so a list is judged by its length and a stored
  // ID by its truth.
  return Array.isArray(location) ? chosenOf(location).length > 0 : Boolean(location)
}

export const isFilled = (quest: QuestRecord): boolean =>
  hasText(quest) || hasLocation(quest) || quest.questType === 'measurement'

function checkOptions(quest: QuestRecord): ChecklistError[] {
  const options = quest.meta.selectOptions ?? []
  // Every occurrence is kept: ["a", "b", "a"] gives two doubles, hence two errors, and the mark
  // "double_a".
  const doubles = options.filter((option) => options.indexOf(option) !== options.lastIndexOf(option))
  const last = doubles.at(-1)
  // Compared with undefined because a doubled option may be an empty string; without doubles this
  // clears an earlier mark.
  quest.selectOptionAddErr = last !== undefined && `double_${last}`
  return doubles.map(() => 'DOUBLE_SELECT_ENTRY')
}

function checkLimits(quest: QuestRecord): ChecklistError[] {
  quest.minMaxErr = false
  return LIMITS.flatMap(([limit, complaint]): ChecklistError[] => {
    // An empty limit means none, but the string "0" is truthy and gets parsed.
    if (!quest.meta[limit]) return []
    const number = parseDecimal(quest.meta[limit])
    if (Number.isNaN(number)) {
      quest.minMaxErr = complaint
      return ['MIN_MAX_ERR']
    }
    quest.meta[limit] = String(number)
    return []
  })
}

/** What keeps a checklist from being saved. Marks the quests at fault, and writes limits with a decimal point. */
export function checkChecklist(
  { title, mode, quests }: ChecklistRecord,
  needsTitle: boolean,
): ChecklistError[] {
  const errors: ChecklistError[] = []
  if (needsTitle && !title) errors.push('NO_TITLE')
  if (!mode) errors.push('NO_MODE')
  for (const quest of quests) {
    if (quest.response === 'select') errors.push(...checkOptions(quest))
    if (quest.response === 'number') errors.push(...checkLimits(quest))
  }
  // An empty list ends up here too, as `some` is false for it.
  if (!quests.some(isFilled)) errors.push('NO_QUESTS')
  return errors
}
