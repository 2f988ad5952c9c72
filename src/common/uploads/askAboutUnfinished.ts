import { t } from '@/i18n/lang'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'

/** Tells the member that files are still on their way. True when they want to submit all the same. */
export async function askAboutUnfinished(maySubmit: boolean): Promise<boolean> {
  const wait: ConfirmButton = { id: 'wait', text: t('Wait', 'attachments'), variant: 'primary' }
  const ignore: ConfirmButton = {
    id: 'ignore',
    text: t('Submit anyway', 'attachments'),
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
  return choice?.id === 'ignore'
}
