/*
 * Holds the fixed set of buttons for adding quests. A button is looked up by its id, its label by
 * the quest type, and lists of buttons are merged by id so that each id occurs once.
 */
import { mark } from '@/i18n/lang'
import type { QuestType } from '../records'

export type AddButtonId = 'addCheckpoint' | 'addInspection' | 'addMeasurement' | 'addSubTask' | 'addHeadline'

/** One kind of quest that the editor offers to add. */
export interface AddButton {
  id: AddButtonId
  questType: QuestType
  /** A key of the category "checklist". */
  text: string
  /** Lower comes first; none counts as 0. */
  position?: number
}

const BUTTONS: Record<AddButtonId, Omit<AddButton, 'id'>> = {
  addCheckpoint: { questType: 'checkpoint', text: mark('Checkpoint', 'checklist') },
  addInspection: { questType: 'status', text: mark('Inspection', 'checklist') },
  addMeasurement: { questType: 'measurement', text: mark('Measurement', 'checklist') },
  addSubTask: { questType: 'quest', text: mark('Subtask', 'checklist'), position: -10 },
  addHeadline: { questType: 'headline', text: mark('Subheading', 'checklist') },
}

/**
 * Each call makes a new object, so changing its fields leaves the table as it is.
 */
export function getButtonConfig(id: AddButtonId): AddButton {
  return { id, ...BUTTONS[id] }
}

export function kindLabel(questType: QuestType): string {
  return Object.values(BUTTONS).find((button) => button.questType === questType)?.text ?? ''
}

/**
 * Later fields win one by one: addSubTask at -10, merged with the same id at 5, gets position 5
 * but keeps its place in the array.
 */
export function mergeButtons(present: readonly AddButton[], added: readonly AddButton[]): AddButton[] {
  const merged = new Map<AddButtonId, AddButton>()
  for (const button of [...present, ...added]) merged.set(button.id, { ...merged.get(button.id), ...button })
  return [...merged.values()]
}
