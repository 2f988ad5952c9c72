import { errorHandler } from '@/core/errors/errorHandler'
import { isNativeHostAvailable, nativeBridge } from '@/core/host/nativeBridge'
import { t } from '@/i18n/lang'
import { CameraRefusedError } from '@/platform/CameraRefusedError'
import { camera, chooseFiles, type DeviceFile } from '@/platform/files/camera'
import { sendSmaller } from '@/platform/files/photoSize'
import { alert } from '@/shell/screen/alert'

export type FileSource = 'camera' | 'photos' | 'any'

/** Null when the member cancelled; rejects when access is refused. */
function takePicture(): Promise<DeviceFile | null> {
  if (isNativeHostAvailable) return nativeBridge.takePicture()
  return camera.getPicture({ quality: 50, saveToPhotoAlbum: true })
}

function tellFailure(failure: unknown): null {
  if (failure instanceof CameraRefusedError) {
    void alert(
      t(
        'Access to camera and local file system is required but not allowed due to system settings.',
        'mobileApp',
      ),
    )
  } else if (!isNativeHostAvailable) {
    // A host reports a cancelled photo as a failure, too.
    errorHandler.errorMessage(failure)
  }
  return null
}

/** What the member takes or picks at a source. Must be called from a tap. Never rejects: a failure is told here. */
export async function pickFiles(source: FileSource, { onePicture = false } = {}): Promise<DeviceFile[]> {
  // The camera's own picker has no videos.
  if (source !== 'camera') {
    const media = source === 'photos' ? 'image/*,video/*' : ''
    const chosen = await chooseFiles({ accept: onePicture ? 'image/*' : media, multiple: !onePicture })
    return source === 'photos' && camera.isAvailable ? sendSmaller(chosen) : chosen
  }
  const file = await takePicture().catch(tellFailure)
  return file ? [file] : []
}
