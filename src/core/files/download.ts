import { getZubType } from '@/core/zubs/zubType'
import { t, tKey } from '@/i18n/lang'
import { isAndroidBrowser } from '@/platform/device'
import { dialogs } from '@/platform/dialogs'
import { fileViewer } from '@/platform/files/fileViewer'
import { outside } from '@/platform/outside'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { toAbsolute } from './fileLinks'

let isDownloading = false

async function offerBrowser(url: string): Promise<void> {
  const title = tKey(getZubType(), 'mobileApp')
  const message = t('Unable to open file.', 'mobileApp')
  if (!isAndroidBrowser()) {
    await dialogs.alert({ title, message, button: t('Ok', 'mobileApp') })
    throw new DialogDismissed('Could not open')
  }

  const position = await dialogs.confirm({
    title,
    message: `${message} ${t('Download it with your browser?', 'mobileApp')}`,
    buttons: [t('No', 'mobileApp'), t('Yes', 'mobileApp')],
  })
  if (position !== 2) throw new DialogDismissed('User rejected download')
  outside.open(url)
}

/**
 * Shows a file in the phone's viewer, one at a time, or else outside the app. Its title travels in the address.
 * A rejection is a `DialogDismissed`: the member already knows all there is to tell.
 */
export async function download(address: string): Promise<void> {
  const url = toAbsolute(address)
  if (!fileViewer.isAvailable) {
    outside.open(url)
    return
  }

  if (isDownloading) throw new DialogDismissed('Already downloading')
  isDownloading = true
  await fileViewer
    .openDocument(url)
    .finally(() => (isDownloading = false))
    .catch(() => offerBrowser(url))
}
