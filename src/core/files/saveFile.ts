import { t } from '@/i18n/lang'
import { fileSystem } from '@/platform/files/fileSystem'
import { toast } from '@/ui/toast/toast'

/** Saves a file on the phone and opens it, if there is an app that can. */
export async function saveFile(name: string, bytes: Blob): Promise<void> {
  if (await fileSystem.saveAndOpen(name, bytes)) return
  const text = t('“%name” has been saved, but no app on this phone could open it.', 'mobileApp', {
    '%name': name,
  })
  toast.success(text)
}
