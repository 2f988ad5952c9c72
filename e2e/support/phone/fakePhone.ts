import type { Page } from '@playwright/test'
import { isRecord } from '../../../src/lib/wire'
import { Inbox } from './Inbox'
import { installNativeBridge, type PluginFailure } from './nativeBridge'
import { fakePlugins, waitsForMember, type PhoneState, type PluginName, type PluginTable } from './plugins'

type Outcome = { result?: unknown; failure?: PluginFailure }

interface OpenCall {
  name: string
  options: Record<string, unknown>
  end(outcome: Outcome): void
}

export interface PhoneFile {
  name: string
  mimeType: string
  content: string | Buffer
}

export interface PhoneOptions extends Partial<PhoneState> {
  /** Plugins that this phone lacks. Without "Dialog" and "ActionSheet" the app shows its own dialogs and sheets. */
  without?: PluginName[]
}

const bytesOf = (text: string) => [...Buffer.from(text)]

/** Makes the page a phone app. Call it before the first navigation; it lasts through reloads. */
export async function attachPhone(page: Page, { without = [], ...given }: PhoneOptions = {}) {
  const state: PhoneState = {
    isOnline: true,
    nfcStatus: 'NFC_OK',
    installer: 'com.android.vending',
    allowsNotifications: true,
    canOpenDocuments: true,
    missedPushes: [],
    ...given,
  }
  const plugins: PluginTable = fakePlugins(state)
  const calls: { name: string; options: unknown }[] = []
  const openCalls = new Inbox<OpenCall>()

  await page.exposeFunction('callFakePhone', (name: string, options: unknown): Outcome | Promise<Outcome> => {
    calls.push({ name, options })
    const [plugin = '', methodName = ''] = name.split('.')
    const method = plugins[plugin]?.[methodName]
    if (method !== waitsForMember) return { result: method?.(options) }
    return new Promise((end) => openCalls.add({ name, options: isRecord(options) ? options : {}, end }))
  })
  await page.addInitScript(
    installNativeBridge,
    Object.fromEntries(
      Object.entries(plugins)
        .filter(([name]) => !without.some((lacking) => lacking === name))
        .map(([name, methods]) => [name, Object.keys(methods)]),
    ),
  )

  async function emit(name: string, data?: unknown): Promise<void> {
    await page.waitForFunction((event) => window.fakePhoneListeners.get(event)?.size, name)
    await page.evaluate(
      (event) => window.fakePhoneListeners.get(event.name)?.forEach((listener) => listener(event.data)),
      { name, data },
    )
  }

  const take = (...names: string[]) => openCalls.take(names.join(' or '), (call) => names.includes(call.name))

  async function answer(name: string, outcome: Outcome): Promise<void> {
    const call = await take(name)
    call.end(outcome)
  }

  async function store({ name, mimeType, content }: PhoneFile): Promise<string> {
    const path = `/cache/${encodeURIComponent(name)}`
    await page.route(`**/_capacitor_file_${path}`, (route) =>
      route.fulfill({ contentType: mimeType, body: content }),
    )
    return `file://${path}`
  }

  const photoOf = async (file: PhoneFile) => ({ path: await store(file) })

  function positionOf(label: string, labels: unknown[]): number {
    if (!labels.includes(label)) throw new Error(`"${label}" is not among ${JSON.stringify(labels)}`)
    return labels.indexOf(label)
  }

  return {
    state,

    /** The options of every call so far to a method such as "AppLauncher.openUrl". For `expect.poll`. */
    callsTo: (name: `${PluginName}.${string}`) =>
      calls.filter((call) => call.name === name).map((call) => call.options),

    pressBack: () => emit('App.backButton', { canGoBack: true }),
    pressMenu: () => page.evaluate(() => void document.dispatchEvent(new Event('menubutton'))),
    pause: () => emit('App.pause'),
    resume: () => emit('App.resume'),
    openAddress: (url: string) => emit('App.appUrlOpen', { url }),

    async setOnline(isOnline: boolean) {
      state.isOnline = isOnline
      await page.context().setOffline(!isOnline)
      await emit('Network.networkStatusChange', { connected: isOnline })
    },

    receivePush: () => emit('Pushy.received', {}),
    tapPush: (additionalData: object | string) => emit('Pushy.tapped', { additionalData }),

    /** `address` is what a smart tag carries, without its "https://". */
    touchTag: (id: number[], address?: string) =>
      emit('CapacitorNfc.nfcEvent', {
        tag: { id, ndefMessage: address ? [{ type: bytesOf('U'), payload: [4, ...bytesOf(address)] }] : [] },
      }),

    async share(...files: PhoneFile[]) {
      const stored = await Promise.all(
        // The phone gives its copy as a plain path.
        files.map(async (file) => ({
          uri: decodeURIComponent(new URL(await store(file)).pathname),
          name: file.name,
        })),
      )
      await emit('CapacitorShareTarget.shareReceived', { files: stored })
    },

    /** The picture that the member took while the phone ended the app behind the camera. */
    async handOverPicture(file: PhoneFile) {
      const data = await photoOf(file)
      await emit('App.appRestoredResult', { pluginId: 'Camera', methodName: 'getPhoto', success: true, data })
    },

    // The rest answer something that the app has opened, and wait until it has.

    scanCode: (text: string) =>
      answer('CapacitorBarcodeScanner.scanBarcode', { result: { ScanResult: text, format: 0 } }),
    cancelScan: () =>
      answer('CapacitorBarcodeScanner.scanBarcode', {
        failure: { code: 'OS-PLUG-BARC-0006', message: 'Cancelled' },
      }),
    refuseScan: () =>
      answer('CapacitorBarcodeScanner.scanBarcode', {
        failure: { code: 'OS-PLUG-BARC-0007', message: 'No access' },
      }),

    takePicture: async (file: PhoneFile) => answer('Camera.getPhoto', { result: await photoOf(file) }),
    cancelPicture: () => answer('Camera.getPhoto', { failure: { message: 'User cancelled photos app' } }),
    refusePicture: () => answer('Camera.getPhoto', { failure: { message: 'User denied access to camera' } }),

    /** `value` is local time, such as "2030-02-28T09:30:00". */
    pickDate: (value: string) => answer('DatetimePicker.present', { result: { value } }),

    /** Taps an entry of the list picker; gives the picker's options. */
    async pick(label: string) {
      const call = await take('ActionSheet.showActions')
      const labels = [call.options.options].flat().map((option) => isRecord(option) && option.title)
      call.end({ result: { index: positionOf(label, labels) } })
      return call.options
    },

    /** Taps a button of a confirm dialog, or without a label closes the dialog or alert; gives what it showed. */
    async answerDialog(label?: string) {
      const call = await take('PhoneExtras.confirm', 'Dialog.alert')
      call.end({ result: { position: label ? positionOf(label, [call.options.buttons].flat()) + 1 : 0 } })
      return call.options
    },
  }
}
