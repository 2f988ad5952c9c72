import { Capacitor } from '@capacitor/core'
import { absent, hasPlugin, unawaited, toRemover } from '../bridge'

export interface NdefRecord {
  /** Bytes from the phone, text from a native host. */
  type: number[] | string
  payload: number[] | string
}

export interface NfcTag {
  /** The hardware ID; its bytes come signed or unsigned. */
  id?: number[]
  ndefMessage?: NdefRecord[] | null
  isWritable?: boolean | null
  canMakeReadOnly?: boolean | null
}

interface NfcPort {
  isAvailable: boolean
  /** iOS reads a tag only inside a session that the member starts; Android reads whenever the app is in front. */
  needsSession: boolean
  isEnabled(): Promise<boolean>
  /** Reports each tag read, in or out of a session, until the returned function is called. */
  listen(listener: (tag: NfcTag) => void): () => void
  /** Opens the system's scan sheet, which closes itself after one tag. */
  beginSession(): Promise<void>
}

const load = () => import('@capgo/capacitor-nfc')

const phone: NfcPort = {
  isAvailable: true,
  needsSession: Capacitor.getPlatform() === 'ios',

  async isEnabled() {
    const { status } = await (await load()).CapacitorNfc.getStatus()
    return status !== 'NO_NFC' && status !== 'NFC_DISABLED'
  },

  listen(listener) {
    const remove = toRemover(
      load().then(({ CapacitorNfc }) => CapacitorNfc.addListener('nfcEvent', ({ tag }) => listener(tag))),
    )
    if (phone.needsSession) return remove

    unawaited(load().then(({ CapacitorNfc }) => CapacitorNfc.startScanning()))
    return () => {
      remove()
      unawaited(load().then(({ CapacitorNfc }) => CapacitorNfc.stopScanning()))
    }
  },

  async beginSession() {
    await (await load()).CapacitorNfc.startScanning({ invalidateAfterFirstRead: true })
  },
}

const browser: NfcPort = {
  isAvailable: false,
  needsSession: false,
  isEnabled: () => Promise.resolve(false),
  listen: () => () => undefined,
  beginSession: () => absent('NFC reader'),
}

export const nfc = hasPlugin('CapacitorNfc') ? phone : browser
