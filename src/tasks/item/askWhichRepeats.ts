import { t } from '@/i18n/lang'
import { appName } from '@/shell/screen/appName'
import type { ConfirmButton, ConfirmDialogConfig } from '@/ui/dialogs/confirmConfig'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { isRepeating, type EditMode, type TaskRecord } from './taskRecord'

type ModeButton = ConfirmButton & { mode?: EditMode }

/** Nothing for a member who changes their mind. */
async function ask(config: Omit<ConfirmDialogConfig, 'buttons'>, ...buttons: ModeButton[]) {
  const all: ModeButton[] = [{ id: 'cancel', text: t('Cancel', 'tasks') }, ...buttons]
  return (await unlessDismissed(confirmModal.open({ ...config, buttons: all })))?.mode
}

/** Which occurrences of a repeating item are to be edited. */
export function askWhichToEdit(question: string, onlyThis: string): Promise<EditMode | undefined> {
  const warning = t('Editing all repeats replaces what was changed for single later days.', 'tasks')
  return ask(
    { headline: '', text: `${question}\n${warning}` },
    { id: 'all', text: t('Edit all repeats', 'tasks'), mode: 'future' },
    { id: 'one', text: onlyThis, mode: 'onlyMe', variant: 'primary' },
  )
}

/** Whether an item is to be deleted and, if it repeats, which of its occurrences. */
export function askWhichToDelete(
  item: Pick<TaskRecord, 'title' | 'repeat'>,
  question: string,
): Promise<EditMode | undefined> {
  const series: ModeButton = { id: 'all', text: t('Delete all repeats', 'tasks'), mode: 'future' }
  return ask(
    {
      title: appName(),
      headline: t('Delete', 'tasks'),
      text: item.title ? `${item.title} - ${question}` : question,
    },
    ...(isRepeating(item) ? [series] : []),
    { id: 'one', text: t('Delete', 'tasks'), mode: 'onlyMe', variant: 'danger' },
  )
}
