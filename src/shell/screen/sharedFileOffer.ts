/*
 * Asks what a shared file is for and acts on the answer. A new entry leads straight to the home
 * screen, while the other two uses only show a message that tells the member where to go. The
 * files themselves are not touched here: cancelling runs the caller's `clearIntent`, and a share
 * without files gets just a message.
 */
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { listPicker } from '@/platform/listPicker'
import { chooseOne } from '@/ui/dialogs/sheets'
import { alert } from './alert'

type Use = 'new' | 'comment' | 'existing'

async function askForUse(): Promise<Use | null | undefined> {
  const title = t('Use shared file in:', 'checklist')
  const items: { text: string; value: Use }[] = [
    { text: t('New entry', 'mobileApp'), value: 'new' },
    { text: t('Comment', 'mobileApp'), value: 'comment' },
    { text: t('Existing entry', 'mobileApp'), value: 'existing' },
  ]
  // Both pickers offer the same items, but `chooseOne` expects the text as `label`, hence the
  // mapping.
  return listPicker.isAvailable
    ? listPicker.pick({ title, items, cancelLabel: t('Cancel', 'mobileApp') })
    : chooseOne({ title, options: items.map(({ text, value }) => ({ label: text, value })) })
}

/** For shared files that no form took. Unless the member cancels, they stay for the next form that accepts files. */
export async function offerSharedFiles(clearIntent: () => void): Promise<void> {
  const use = await askForUse()
  // `null` and `undefined` both count as cancelling.
  if (!use) clearIntent()
  else if (use === 'new') await router.push('/home?selectEntry=1')
  else if (use === 'comment')
    await alert(t('Please go to the entry, where you want to add the file.', 'mobileApp'))
  else await alert(t('Please go to the entry, where you want to add the file and edit it.', 'mobileApp'))
}

/** For a share that holds no files. */
export function refuseSharedText(): Promise<void> {
  return alert(t('You can only share files.', 'mobileApp'))
}
