import type { ConfirmButton } from '../dialogs/confirmConfig'
import type { CalendarMode } from './calendarPage'

export interface DatepickerConfig {
  headline: string
  text: string
  /** "cancel" dismisses and "clear" answers without a date; any other answers with the date shown. */
  buttons: ConfirmButton[]
  date?: Date | null
  datepickerMode: CalendarMode
  min?: Date
  max?: Date
}

export interface DatepickerResult {
  button: ConfirmButton
  date: Date | null
}
