/*
 * Holds the buttons that a status quest offers, looked up by its status option, and ties each
 * stored value to the answer state it brings about.
 */
import { mark } from '@/i18n/lang'
import type { ResponseState, StatusOption } from '../../records'

export interface StatusButton {
  text: string
  value: string
  /**
   * Tells "No" and "N/A" apart, as both carry the value "no"; a press compares this, not `value`.
   */
  status: ResponseState
}

const YES_NO: StatusButton[] = [
  { text: mark('Yes', 'checklist'), value: 'yes', status: 'done' },
  { text: mark('No', 'checklist'), value: 'no', status: 'problem' },
]
const OK_NOT_OK: StatusButton[] = [
  { text: mark('OK', 'checklist'), value: 'ok', status: 'done' },
  { text: mark('Not OK', 'checklist'), value: 'not ok', status: 'problem' },
]
// The server knows no value of its own for this answer.
const NOT_APPLICABLE: StatusButton = { text: mark('N/A', 'checklist'), value: 'no', status: 'skipped' }

export const statusButtons = new Map<StatusOption | undefined, StatusButton[]>([
  ['y/n', YES_NO],
  ['y/n/a', [...YES_NO, NOT_APPLICABLE]],
  ['o/n', OK_NOT_OK],
  ['o/n/a', [...OK_NOT_OK, NOT_APPLICABLE]],
])
