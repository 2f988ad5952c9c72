import type { IconNode } from 'lucide'

export interface MenuAction {
  label: string
  hint?: string
  icon?: IconNode
  danger?: boolean
  disabled?: boolean
  /** Called once the sheet has closed. */
  run: () => unknown
}
