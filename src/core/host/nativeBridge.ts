import { webStorage } from '@/core/store/webStorage'
import { lazy } from '@/lib/detached'
import { createEventBus } from '@/lib/eventBus'
import { uuid } from '@/lib/uuid'
import { isRecord } from '@/lib/wire'
import { absent } from '@/platform/bridge'
import { fileViewer } from '@/platform/files/fileViewer'
import { hostPort } from '@/platform/hostPort'
import { opensOnce } from '@/platform/opensOnce'
import { barcodeScanner, nothingScanned, type ScannedCode } from '@/platform/tags/barcodeScanner'
import type { NfcTag } from '@/platform/tags/nfc'
import {
  HostError,
  toNfcTag,
  toScannedCode,
  toUploadedFile,
  type HostAction,
  type NfcRequest,
} from './hostMessages'

export const isNativeHostAvailable = hostPort.isAvailable

const pending = new Map<unknown, { resolve(response: unknown): void; reject(error: HostError): void }>()
const unasked = createEventBus<{ tag: [tag: NfcTag] }>()

function handleMessageFromNativeHost(data: unknown): void {
  let message: unknown
  try {
    message = JSON.parse(String(data))
  } catch (error) {
    console.error('An error occurred while parsing JSON: ', error)
  }
  if (!isRecord(message)) return

  const request = pending.get(message.requestId)
  pending.delete(message.requestId)
  if (request && message.success) request.resolve(message.response)
  else if (request) request.reject(new HostError(message.error))
  else if (message.action === 'SCAN_NFC' && isRecord(message.response))
    unasked.emit('tag', toNfcTag(message.response))
}

const listen = lazy(() => hostPort.listen(handleMessageFromNativeHost))

/** Any number of requests may be open, and the host may answer them in any order. */
function performOperationOnNativeHost(action: HostAction, payload?: unknown): Promise<unknown> {
  listen()
  const requestId = uuid.generate()
  return new Promise((resolve, reject) => {
    pending.set(requestId, { resolve, reject })
    try {
      // The stored text goes as it is, JSON quotes included: that is what hosts expect.
      hostPort.post(
        JSON.stringify({ requestId, accessToken: webStorage.getItem('accessToken'), action, payload }),
      )
    } catch (error) {
      pending.delete(requestId)
      throw error
    }
  })
}

const scanWithHost = opensOnce(
  async () => toScannedCode(await performOperationOnNativeHost('SCAN_QR')),
  nothingScanned,
)
const openHostCamera = opensOnce(() => performOperationOnNativeHost('OPEN_CAMERA'), null)

/** The phone's services as a native host app offers them. Outside a host, the phone's own stand in where they can. */
export const nativeBridge = {
  canScanQR: isNativeHostAvailable || barcodeScanner.isAvailable,
  canPlayVideo: isNativeHostAvailable || fileViewer.isAvailable,

  /** The text is empty after a cancelled scan. A refused camera rejects with the message "Illegal access". */
  async scanQR(): Promise<ScannedCode> {
    return isNativeHostAvailable ? scanWithHost() : barcodeScanner.scan()
  },

  async scanNFC(request: NfcRequest): Promise<NfcTag> {
    return toNfcTag(await performOperationOnNativeHost('SCAN_NFC', request))
  },

  /** For tags that the host reads on its own. Returns the function that unsubscribes. */
  onTagRead(listener: (tag: NfcTag) => void): () => void {
    listen()
    return unasked.on('tag', listener)
  },

  async playVideo(videoUrl: string): Promise<void> {
    if (isNativeHostAvailable) await performOperationOnNativeHost('PLAY_VIDEO', { videoUrl })
    else await fileViewer.playVideo(videoUrl)
  },

  /** The address of the photo. Null when the camera is opening already. */
  async takePicture(): Promise<string | null> {
    if (!isNativeHostAvailable) return absent('camera')
    const address = await openHostCamera()
    if (address !== null && typeof address !== 'string') throw new HostError(undefined)
    return address
  },

  /** The new attachment as the server sent it, or a record with `error` and `status` when it stored none. */
  async uploadImage(upload: {
    url: string
    file: string
    parameters: object
  }): Promise<Record<string, unknown>> {
    if (!isNativeHostAvailable) return absent('camera')
    return toUploadedFile(await performOperationOnNativeHost('UPLOAD_IMAGE', upload))
  },

  async setAuth(settings: object): Promise<void> {
    await performOperationOnNativeHost('SET_AUTH', settings)
  },
}
