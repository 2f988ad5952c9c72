import { isRecord } from '../../../src/lib/wire'

export const pushToken = 'fake-push-token'
export const deviceUuid = 'fake-device-uuid'

/** What a test may change about the phone, also while the app runs. */
export interface PhoneState {
  isOnline: boolean
  nfcStatus: 'NFC_OK' | 'NFC_DISABLED' | 'NO_NFC'
  installer?: string
  allowsNotifications: boolean
  /** The link that starts the app. */
  launchAddress?: string
  /** The tap on a push that starts the app. */
  launchTap?: { additionalData: object }
  /** The pushes that came while the app was closed. */
  missedPushes: object[]
  /** Whether the viewer finds an app for a document. */
  canOpenDocuments: boolean
}

/** Marks a call that puts something in front of the member: it stays open until the test answers it. */
export const waitsForMember = Symbol('waits for the member')

type Method = ((options: unknown) => unknown) | typeof waitsForMember

const done = () => undefined

/** The native side of every plugin that the app uses. */
export function fakePlugins(state: PhoneState) {
  return {
    ActionSheet: { showActions: waitsForMember },
    App: { exitApp: done, getLaunchUrl: () => ({ url: state.launchAddress }) },
    AppLauncher: { openUrl: () => ({ completed: true }) },
    Badge: { set: done, clear: done },
    Camera: { getPhoto: waitsForMember },
    CapacitorBarcodeScanner: { scanBarcode: waitsForMember },
    CapacitorNfc: { getStatus: () => ({ status: state.nfcStatus }), startScanning: done, stopScanning: done },
    CapacitorShareTarget: {},
    Clipboard: { write: done },
    DatetimePicker: { present: waitsForMember },
    Device: {
      getId: () => ({ identifier: deviceUuid }),
      getInfo: () => ({ platform: 'android', manufacturer: 'Example', model: 'Test phone', osVersion: '14' }),
    },
    Dialog: { alert: waitsForMember },
    FileOpener: { openFile: done },
    FileViewer: {
      openDocumentFromUrl() {
        if (!state.canOpenDocuments) throw new Error('There is no app to open this file')
      },
      previewMediaContentFromUrl: done,
    },
    Filesystem: {
      writeFile: (options) => ({
        uri: `file:///storage/app/${isRecord(options) ? String(options.path) : ''}`,
      }),
    },
    Haptics: { vibrate: done },
    Network: { getStatus: () => ({ connected: state.isOnline }) },
    PhoneExtras: {
      confirm: waitsForMember,
      getInstallFacts: () => ({ playStoreInstalled: true, installer: state.installer }),
      getNotificationPermission: () => ({ isEnabled: state.allowsNotifications }),
      replayLaunchShare: done,
    },
    Pushy: {
      listen: done,
      register: () => pushToken,
      setEnterpriseConfig: done,
      /** Told to each new listener. */
      setNotificationClickListener: () => state.launchTap,
      setNotificationIcon: done,
      /** Told to the next listener. */
      setNotificationListener: () => state.missedPushes.splice(0),
      toggleFCM: done,
      toggleInAppBanner: done,
    },
    SplashScreen: { hide: done },
  } satisfies Record<string, Record<string, Method>>
}

export type PluginName = keyof ReturnType<typeof fakePlugins>
export type PluginTable = Record<string, Record<string, Method>>
