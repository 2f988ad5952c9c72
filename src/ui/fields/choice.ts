import type { IconNode } from 'lucide'

/** One option of a select, a radio group, a segmented control, a tab bar or a choice sheet. */
export interface Choice<Value> {
  value: Value
  label: string
  hint?: string
  icon?: IconNode
  /** Shown by tabs and segments. */
  count?: number
  disabled?: boolean
}

/** What a field shows for a value that it offers. */
export const chosenLabel = <Value>(choices: readonly Choice<Value>[], chosen: Value): string | undefined =>
  choices.find(({ value }) => value === chosen)?.label
