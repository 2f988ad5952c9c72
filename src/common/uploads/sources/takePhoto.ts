import { uploadLater } from '@/core/files/cameraQueue'
import { isNativeHostAvailable, nativeBridge } from '@/core/host/nativeBridge'
import { t } from '@/i18n/lang'
import type { DeviceFile } from '@/platform/files/camera'
import { alert } from '@/shell/screen/alert'

/** Nothing when the member cancels or the camera fails; a failure is told. */
export async function takePhoto(): Promise<DeviceFile | undefined> {
  let photo: DeviceFile | undefined
  try {
    if (isNativeHostAvailable) photo = (await nativeBridge.takePicture()) ?? undefined
    else await uploadLater((file) => (photo = file))
  } catch {
    await alert(t('Upload failed - please try again.', 'mobileApp'))
  }
  return photo
}
