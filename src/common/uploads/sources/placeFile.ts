import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { nameOf } from '@/platform/files/fileTransfer'
import { listPicker } from '@/platform/listPicker'
import { alert } from '@/shell/screen/alert'
import { chooseOne } from '@/ui/dialogs/sheets'
import { intentHandler } from './intentHandler'

type Use = 'new' | 'comment' | 'existing'

function chooseUse(): Promise<Use | null | undefined> {
  const title = t('Use shared file in:', 'checklist')
  const items: { text: string; value: Use }[] = [
    { text: t('New entry', 'mobileApp'), value: 'new' },
    { text: t('Comment', 'mobileApp'), value: 'comment' },
    { text: t('Existing entry', 'mobileApp'), value: 'existing' },
  ]
  if (listPicker.isAvailable) return listPicker.pick({ title, items, cancelLabel: t('Cancel', 'mobileApp') })
  const options = items.map(({ text, value }) => ({ label: text, value }))
  // A push or a tag may lead elsewhere meanwhile, and the files must not go with the screen.
  return chooseOne({ title, options }, { outlivesScreen: true })
}

/** For files that no form is waiting for. Gives false if the member calls it off. */
export async function askWhereFilesGo(): Promise<boolean> {
  const use = await chooseUse()
  if (use === 'comment' || use === 'existing') intentHandler.keep()
  if (use === 'new') await router.push('/home?selectEntry=1')
  else if (use === 'comment')
    await alert(t('Please go to the entry, where you want to add the file.', 'mobileApp'))
  else if (use === 'existing')
    await alert(t('Please go to the entry, where you want to add the file and edit it.', 'mobileApp'))
  else intentHandler.clearLatest()
  return Boolean(use)
}

/** The same for a file of this phone, unless a form is open that takes it. */
export const placeFile = async (uri: string): Promise<boolean> =>
  intentHandler.add([{ uri, fileName: nameOf(uri) }]) || intentHandler.ask(askWhereFilesGo)
