import { hasPlugin, unawaited } from '../bridge'
import { PhoneExtras } from '../phoneExtras'

export interface SharedFile {
  uri: string
  fileName: string
}

interface ShareIntentsPort {
  isAvailable: boolean
  /** Reports the share that started the app and each later one. A share of plain text has no files. */
  listen(listener: (files: SharedFile[]) => void): void
}

/** The phone gives its own copy as a plain path, in which a "#" or "%" of the file's name would end or garble an address. */
function toFileAddress(path: string): string {
  return path.startsWith('/') ? `file://${path.split('/').map(encodeURIComponent).join('/')}` : path
}

async function connect(listener: (files: SharedFile[]) => void): Promise<void> {
  const { CapacitorShareTarget } = await import('@capgo/capacitor-share-target')
  await CapacitorShareTarget.addListener('shareReceived', ({ files }) =>
    listener(files.map(({ uri, name }) => ({ uri: toFileAddress(uri), fileName: name }))),
  )
  if (hasPlugin('PhoneExtras')) await PhoneExtras.replayLaunchShare()
}

const phone: ShareIntentsPort = { isAvailable: true, listen: (listener) => unawaited(connect(listener)) }

const browser: ShareIntentsPort = { isAvailable: false, listen: () => undefined }

export const shareIntents = hasPlugin('CapacitorShareTarget') ? phone : browser
