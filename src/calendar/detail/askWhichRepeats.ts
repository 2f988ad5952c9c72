/*
 * Asks in a dialog which repeats of an appointment are to be edited or deleted, and resolves with
 * the mode of the pressed button. Both questions go through `ask`, which puts a Cancel button
 * first. That button carries no mode, so cancelling and dismissing both end in undefined.
 */
import { t, tKey } from '@/i18n/lang'
import { edition } from '@/platform/build'
import type { EditMode } from '@/tasks/item/taskRecord'
import type { ConfirmButton, ConfirmDialogConfig } from '@/ui/dialogs/confirmConfig'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'

type ModeButton = ConfirmButton & { mode?: EditMode }

async function ask(config: Omit<ConfirmDialogConfig, 'buttons'>, buttons: ModeButton[]) {
  const all: ModeButton[] = [{ id: 'cancel', text: t('Cancel', 'calendar') }, ...buttons]
  return (await unlessDismissed(confirmModal.open({ ...config, buttons: all })))?.mode
}

export const askWhichToEdit = (): Promise<EditMode | undefined> =>
  ask({ headline: '', text: t('Which appointments do you want to edit?', 'calendar') }, [
    { id: 'all', text: t('Edit all repeats', 'calendar'), mode: 'future' },
    { id: 'one', text: t('Edit only this appointment', 'calendar'), mode: 'onlyMe', variant: 'primary' },
  ])

/** Nothing for a member who changes their mind. */
export function askWhichToDelete(title: string, isRepeating: boolean): Promise<EditMode | undefined> {
  // For an appointment titled Lunch the text is the title, a dash and this question; without a
  // title the question stands alone.
  const question = t('Delete this appointment for ALL users?', 'calendar')
  // Offered for a series only. A single appointment gets just Cancel and Delete, and deleting it
  // has the mode `onlyMe`.
  const series: ModeButton = { id: 'all', text: t('Delete all repeats', 'calendar'), mode: 'future' }
  return ask(
    {
      title: tKey(edition.appType, 'mobileApp'),
      headline: t('Delete', 'calendar'),
      text: title ? `${title} - ${question}` : question,
    },
    [
      ...(isRepeating ? [series] : []),
      { id: 'one', text: t('Delete', 'calendar'), mode: 'onlyMe', variant: 'danger' },
    ],
  )
}
