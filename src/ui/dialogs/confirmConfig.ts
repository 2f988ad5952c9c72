import type { StyleValue } from 'vue'

export interface ConfirmButton {
  id: string
  text: string
  /** "btn-primary" and "btn-danger" choose the look; names that do not begin with "btn" are passed on. */
  classes?: string | string[]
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
}

/** The props of `AppButton` that a button's style names stand for. */
export function buttonLook({ classes = [] }: Pick<ConfirmButton, 'classes'>) {
  const names = [classes].flat().flatMap((list) => list.split(/\s+/))
  const style = names.includes('btn-primary') ? 'btn-primary' : names.find((name) => name.startsWith('btn-'))
  return {
    variant: style === 'btn-primary' ? 'primary' : style === 'btn-danger' ? 'danger' : 'secondary',
    class: names.filter((name) => !/^btn(-|$)/.test(name)),
  } as const
}
