import { t } from '@/i18n/lang'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'

interface Unfinished {
  maySubmit: boolean
  /** Nothing is on its way any more, so that waiting would not help. */
  hasFailed: boolean
  /** Says what is done without them, where that is not to submit the form. */
  ignoreText?: string
}

/** Tells the member that some files would be left out. "ignore" when they want to submit all the same. */
export async function askAboutUnfinished({
  maySubmit,
  hasFailed,
  ignoreText = t('Submit anyway', 'attachments'),
}: Unfinished): Promise<'ignore' | 'retry' | 'wait'> {
  const wait: ConfirmButton = hasFailed
    ? { id: 'retry', text: t('Try again', 'mobileApp'), variant: 'primary' }
    : { id: 'wait', text: t('Wait', 'attachments'), variant: 'primary' }
  const ignore: ConfirmButton = {
    id: 'ignore',
    text: ignoreText,
    variant: 'danger',
  }
  const choice = await unlessDismissed(
    confirmModal.open({
      headline: t('Upload not completed', 'attachments'),
      text: t(
        'At least one upload is not completed. If you submit before it is finished the file will not be attached.',
        'attachments',
      ),
      buttons: maySubmit ? [ignore, wait] : [wait],
    }),
  )
  return choice === ignore ? 'ignore' : choice?.id === 'retry' ? 'retry' : 'wait'
}
