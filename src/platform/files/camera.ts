import { isRecord } from '@/lib/wire'
import { hasPlugin, unawaited } from '../bridge'
import { CameraRefusedError } from '../CameraRefusedError'
import { opensOnce } from '../opensOnce'

/** A file on this device: its address on the phone, or the file itself where a browser picked it. */
export type DeviceFile = string | File

interface PictureOptions {
  quality?: number
  saveToPhotoAlbum?: boolean
}

interface CameraPort {
  /** Whether the phone's camera service is there. Without it the browser's file chooser stands in. */
  isAvailable: boolean
  /** Null when the member cancelled. Rejects with a `CameraRefusedError` when access is refused. */
  getPicture(options: PictureOptions): Promise<DeviceFile | null>
  /**
   * Phones with little memory end the app behind the camera. The picture then comes once, soon after the next start, and
   * waits for the first listener.
   */
  onLatePicture(listener: (picture: string) => void): void
}

interface ChooserOptions {
  accept?: string
  capture?: boolean
  multiple?: boolean
}

/** Opens the web view's file chooser. Must be called from a tap. Empty when the member cancelled. */
export const chooseFiles = opensOnce((options: ChooserOptions = {}): Promise<File[]> => {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = options.accept ?? ''
  input.multiple = options.multiple ?? false
  if (options.capture) input.setAttribute('capture', 'environment')

  return new Promise((resolve) => {
    input.addEventListener('change', () => resolve([...(input.files ?? [])]))
    input.addEventListener('cancel', () => resolve([]))
    input.click()
  })
}, [])

async function getPhoto({ quality = 50, saveToPhotoAlbum = false }: PictureOptions): Promise<string | null> {
  const { Camera, CameraResultType, CameraSource } = await import('@capacitor/camera')
  try {
    const photo = await Camera.getPhoto({
      quality,
      source: CameraSource.Camera,
      resultType: CameraResultType.Uri,
      saveToGallery: saveToPhotoAlbum,
      correctOrientation: true,
    })
    return photo.path ?? null
  } catch (error) {
    // The plugin tells its failures apart by their wording only.
    const message = error instanceof Error ? error.message : ''
    if (/cancelled|No image picked/i.test(message)) return null
    throw /denied/i.test(message) ? new CameraRefusedError() : error
  }
}

async function connectLatePicture(listener: (picture: string) => void): Promise<void> {
  const { App } = await import('@capacitor/app')
  await App.addListener('appRestoredResult', ({ pluginId, data }) => {
    const photo: unknown = data
    if (pluginId === 'Camera' && isRecord(photo) && typeof photo.path === 'string') listener(photo.path)
  })
}

const phone: CameraPort = {
  isAvailable: true,
  getPicture: opensOnce(getPhoto, null),
  onLatePicture: (listener) => unawaited(connectLatePicture(listener)),
}

const browser: CameraPort = {
  isAvailable: false,
  async getPicture() {
    const [file] = await chooseFiles({ accept: 'image/*,video/*', capture: true })
    return file ?? null
  },
  onLatePicture: () => undefined,
}

export const camera = hasPlugin('Camera') ? phone : browser
