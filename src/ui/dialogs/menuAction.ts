import type { Component } from 'vue'

export interface MenuAction {
  label: string
  hint?: string
  icon?: Component
  danger?: boolean
  disabled?: boolean
  /** Called once the sheet has closed. */
  run: () => unknown
}
