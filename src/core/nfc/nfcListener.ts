import { isNativeHostAvailable, nativeBridge } from '@/core/host/nativeBridge'
import { nativeNfc } from '@/core/host/nativeNfc'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { openAfterLogin } from '@/core/session/entryRoutes'
import { t } from '@/i18n/lang'
import { addressPieces } from '@/lib/addressPieces'
import { appLock } from '@/lib/appLock'
import { detached, lazy } from '@/lib/detached'
import { Cancellable, createEventBus } from '@/lib/eventBus'
import { appEvents } from '@/platform/appEvents'
import { dialogs } from '@/platform/dialogs'
import { onInit } from '@/platform/onInit'
import { openedAddresses } from '@/platform/openedAddresses'
import { fixStatusbar } from '@/platform/systemBars'
import type { NfcTag } from '@/platform/tags/nfc'
import { vibration } from '@/platform/vibration'
import {
  identifyTag,
  smartTagAddress,
  smartTagCodeOf,
  smartTagHost,
  tagRoute,
  type TagIdentity,
  type TagType,
} from './tagCode'

export interface NfcEvent {
  tag: NfcTag
}

export interface TagRead extends Omit<TagIdentity, 'type'> {
  nfcEvent: NfcEvent
}

const bus = createEventBus<{ scanned: [event: Cancellable, read: TagRead] }>()
const scannedTags = new Map<string, NfcEvent>()
let stopReading: (() => void) | undefined

const memoryKey = (type: string, code: string) => `${type}-|-${code}`

function openTag(type: TagType, code: string): void {
  openAfterLogin(tagRoute(type, code))
}

/** Under the lock, only the latest tag is kept: the one that the phone lies at when it is unlocked. */
let heldTag: NfcTag | undefined

function readHandler(tag: NfcTag): void {
  heldTag = tag
  appLock.afterwards(() => {
    if (heldTag === tag) takeTag(tag)
  })
}

function takeTag(tag: NfcTag): void {
  const { type, ...codes } = identifyTag(tag)
  const nfcEvent = { tag }
  const event = new Cancellable()
  bus.emit('scanned', event, { nfcEvent, ...codes })
  if (event.defaultPrevented) return

  vibration.vibrate(100)
  scannedTags.set(memoryKey(type, codes.codeID), nfcEvent)
  openTag(type, codes.codeID)
}

/** A smart tag that is touched while the app is closed starts it with the tag's address. */
const setWebIntentListener = lazy(() =>
  openedAddresses.listen((address) => {
    const [host, code] = addressPieces(address)
    if (!stopReading || host !== smartTagHost || !code) return
    appHistory.insert('/home')
    openTag('vessup', code)
  }),
)

function startReading(): void {
  detached(() => (stopReading ??= nativeNfc.register(readHandler)))
}

async function register(): Promise<void> {
  if (await nativeNfc.enabled()) startReading()
  setWebIntentListener()
}

/** The one receiver of NFC reads. A read opens the tag's screen unless a listener of "scanned" prevents it. */
export const nfcListener = {
  on: bus.on.bind(bus),

  /** A start-up step. NFC may be switched on later, so each return to the foreground asks again. */
  start(): void {
    if (!nativeNfc.isAvailable) return
    // A host sends its reads unasked, whatever it says about being enabled.
    if (isNativeHostAvailable) {
      startReading()
      return
    }
    onInit.ready(() => void register())
    appEvents.on('resume', () => {
      if (!stopReading) void register()
    })
  },

  /** The scan button of a phone that reads a tag only on request. */
  async scanTag(): Promise<void> {
    if (!(await nativeNfc.enabled())) {
      return dialogs.alert({ message: t('NFC is not available or not enabled on this device.', 'tasks') })
    }
    try {
      const tag = await nativeNfc.beginSession()
      if (tag) readHandler(tag)
    } catch (error) {
      // Closing the scan sheet ends here too, so the member is not told.
      console.warn('The NFC scan ended without a tag', error)
    }
  },

  /** The last read of a tag that no screen claimed. */
  getScannedTag(type: string, code: string): NfcEvent | null {
    return scannedTags.get(memoryKey(type, code)) ?? null
  },

  canWrite: nativeNfc.canWrite,

  /** Rejects when the write fails, and at once unless `canWrite`. */
  writeURLToTag: (url: string) => nativeNfc.writeURLToTag(url),

  /** Goes back to reading. A write that the host already has cannot be called off, and may still end. */
  abortWriteMessageToTag(): void {
    if (!stopReading) return
    stopReading()
    stopReading = undefined
    startReading()
  },

  /**
   * Scans until it sees a smart tag's QR code, writes that onto a tag and opens the tag's screen. A cancelled scan
   * ends it; a failed scan or write rejects.
   */
  async copyFromQR(onCode: (code: string) => void): Promise<void> {
    const { text } = await nativeBridge.scanQR().finally(fixStatusbar)
    if (!text) return
    const code = smartTagCodeOf(text)
    if (!code) return nfcListener.copyFromQR(onCode)

    onCode(code)
    await nativeNfc.writeURLToTag(smartTagAddress(code))
    await router.push(tagRoute('vessup', code))
  },
}
