import { absent } from '@/platform/bridge'
import { nfc, type NfcTag } from '@/platform/tags/nfc'
import { isNativeHostAvailable, nativeBridge } from './nativeBridge'

type ReadHandler = (tag: NfcTag) => void

interface NativeNfc {
  isAvailable: boolean
  /** Whether screens offer a scan button, because a tag is read only on request. */
  isIosNfc: boolean
  /** Only a native host writes tags. Ask before making anything that needs the write. */
  canWrite: boolean
  enabled(): Promise<boolean>
  /** Hands over the tags that are read, until the returned function is called. */
  register(readHandler: ReadHandler): () => void
  /** Asks for one tag. It is the result where the answer brings it; otherwise it reaches the registered handler. */
  beginSession(): Promise<NfcTag | undefined>
  /** Writes the address and makes the tag read-only. */
  writeURLToTag(url: string): Promise<void>
}

const throughHost: NativeNfc = {
  isAvailable: true,
  isIosNfc: false,
  canWrite: true,
  enabled: () =>
    nativeBridge.scanNFC({ type: 'isEnabled' }).then(
      () => true,
      () => false,
    ),
  register: (readHandler) => nativeBridge.onTagRead(readHandler),
  beginSession: () => nativeBridge.scanNFC({ type: 'scanNdef' }),
  async writeURLToTag(url) {
    await nativeBridge.scanNFC({ type: 'writeTag', data: { url, makeReadOnly: true } })
  },
}

const throughPhone: NativeNfc = {
  isAvailable: nfc.isAvailable,
  isIosNfc: nfc.needsSession,
  canWrite: false,
  enabled: () => nfc.isEnabled().catch(() => false),
  register: (readHandler) => nfc.listen(readHandler),
  async beginSession() {
    if (nfc.needsSession) await nfc.beginSession()
    return undefined
  },
  writeURLToTag: () => absent('NFC writer'),
}

/** One set of NFC operations, whether the tags are read by a native host or by the phone's own plugin. */
export const nativeNfc = isNativeHostAvailable ? throughHost : throughPhone
