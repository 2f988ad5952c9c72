import { nativeBridge } from '@/core/host/nativeBridge'
import { parseAddress } from '@/core/http/ownAddress'
import { t } from '@/i18n/lang'
import { dialogs } from '@/platform/dialogs'
import { checkAddress } from '@/platform/outside'
import { restoreStatusBarAfterVideo } from '@/platform/systemBars'
import { videoPlayerModal } from './videoPlayerModal'

/** Plays a web or server address in the phone's player, or else in the video dialog. Others are ignored. */
export async function openVideo(address: string): Promise<void> {
  const url = address && checkAddress(parseAddress(address)?.href ?? '')
  if (!url) return
  if (!nativeBridge.canPlayVideo) {
    videoPlayerModal.open(url.href)
    return
  }

  await nativeBridge
    .playVideo(url.href)
    .finally(restoreStatusBarAfterVideo)
    .catch(() => dialogs.alert({ message: t('Unable to open file.', 'mobileApp') }))
}
