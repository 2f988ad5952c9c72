import { t } from '@/i18n/lang'
import type { ConfirmButton, ConfirmDialogConfig } from './confirmConfig'
import { confirmModal, type ConfirmHandle } from './confirmModal'
import { unlessDismissed } from './DialogDismissed'

export interface Question {
  headline: string
  text?: string
  /** The label of the button that goes ahead: a verb, such as "Delete". */
  confirm: string
  cancel?: string
  danger?: boolean
}

/** The common two-button question. True only when the member chose to go ahead. With `open` the caller may take it back. */
export async function askToConfirm(
  { headline, text, confirm, cancel, danger }: Question,
  open = (config: ConfirmDialogConfig): ConfirmHandle => confirmModal.open(config),
): Promise<boolean> {
  const buttons: ConfirmButton[] = [
    { id: 'cancel', text: cancel ?? t('Cancel', 'mobileApp') },
    { id: 'confirm', text: confirm, variant: danger ? 'danger' : 'primary' },
  ]
  return (await unlessDismissed(open({ headline, text, buttons })))?.id === 'confirm'
}
