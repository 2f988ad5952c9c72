import type { StyleValue } from 'vue'
import type { DialogRank } from './dialogs'

export interface ConfirmButton {
  id: string
  text: string
  /** Without one, the button takes a back seat. */
  variant?: 'primary' | 'danger'
  style?: StyleValue
  /** Makes a click copy the state of the dialog's check box into `checkbox`. */
  linked?: 'checkbox'
  checkbox?: boolean
}

export interface ConfirmDialogConfig<Button extends ConfirmButton = ConfirmButton> {
  headline?: string
  /** The title of the phone's own dialog, when it differs from `headline`. */
  title?: string
  text?: string
  /** Shows `text` as sanitised markup. */
  html?: boolean
  /** Lines above the text. */
  description?: { content: string; style?: StyleValue }[]
  /** The label of a check box below the text. */
  checkbox?: string
  buttons: Button[]
  windowClasses?: string | string[]
  testId?: string
  /** Stays when the screen under it is left, as the phone's own dialog always does. */
  outlivesScreen?: boolean
  /** Only the app's own dialog has one. */
  rank?: DialogRank
}
