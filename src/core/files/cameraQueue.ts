import { t } from '@/i18n/lang'
import { CameraRefusedError } from '@/platform/CameraRefusedError'
import { dialogs } from '@/platform/dialogs'
import { camera, type DeviceFile } from '@/platform/files/camera'

/** Photos that were taken before the form that they belong to was opened. */
const queue: DeviceFile[] = []

export function queueFile(file: DeviceFile): void {
  queue.push(file)
}

/** All of them, in the order they were queued. */
export function dequeueFiles(): DeviceFile[] {
  return queue.splice(0)
}

/** Takes a photo, for `onPicture` or else for the queue. False when the member ends up without one. */
export async function uploadLater(onPicture = queueFile): Promise<boolean> {
  const file = await camera.getPicture({ quality: 50, saveToPhotoAlbum: false }).catch((error: unknown) => {
    if (error instanceof CameraRefusedError) {
      const message = t(
        'Access to camera and local file system is required but not allowed due to system settings.',
        'mobileApp',
      )
      void dialogs.alert({ message })
    }
    return null
  })
  if (file) onPicture(file)
  return file !== null
}
