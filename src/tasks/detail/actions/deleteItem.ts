/*
 * Asks whether an item is to be deleted, and which of its repeats, then deletes it. The chosen
 * button's mode carries the decision from askToDelete to deleteModal, where a missing mode means
 * that nothing is deleted.
 */
import { t, tKey } from '@/i18n/lang'
import { edition } from '@/platform/build'
import { alert } from '@/shell/screen/alert'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { isRepeating, type EditMode, type TaskRecord } from '../../item/taskRecord'
import { tasksApi } from '../../item/tasksApi'

async function askToDelete(item: TaskRecord, question: string): Promise<EditMode | undefined> {
  // Offered for repeating items only, between the other two buttons.
  const series = { id: 'all', text: t('Delete all repeats', 'tasks'), mode: 'future' } as const
  const buttons: (ConfirmButton & { mode?: EditMode })[] = [
    { id: 'cancel', text: t('Cancel', 'tasks') },
    ...(isRepeating(item) ? [series] : []),
    { id: 'one', text: t('Delete', 'tasks'), mode: 'onlyMe', variant: 'danger' },
  ]
  const dialog = confirmModal.open({
    title: tKey(edition.appType, 'mobileApp'),
    headline: t('Delete', 'tasks'),
    text: item.title ? `${item.title} - ${question}` : question,
    buttons,
  })
  // Cancel has no mode, so choosing it gives undefined, just as a dialog that settles without a
  // choice does.
  return (await unlessDismissed(dialog))?.mode
}

/** Asks and deletes. Answers whether the item is gone; the member has been told of a failure. */
export async function deleteModal(item: TaskRecord, question: string): Promise<boolean> {
  // Covers the question as well as the deletion, so a failure of either ends in the alert and
  // false. Cancelling also gives false, but without an alert.
  try {
    const mode = await askToDelete(item, question)
    if (mode) await tasksApi.delete(item, mode)
    return mode !== undefined
  } catch {
    void alert(
      t(
        'Sorry, something went wrong. Please check your internet connection and try again later. For further questions, please contact the support team.',
        'mobileApp',
      ),
    )
    return false
  }
}
