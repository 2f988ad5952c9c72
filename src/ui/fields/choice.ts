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
