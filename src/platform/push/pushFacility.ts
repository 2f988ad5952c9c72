import { stopwatch } from '@/lib/stopwatch'
import { absent, hasPlugin } from '../bridge'
import { PhoneExtras } from '../phoneExtras'

/** The push service's phone interface, a Cordova plugin that is on the window once the phone is ready. */
interface PushPlugin {
  setEnterpriseConfig(apiAddress: string, socketAddress: string): void
  listen(): void
  toggleInAppBanner(isOn: boolean): void
  setNotificationIcon(resource: string): void
  toggleFCM(isOn: boolean): void
  register(callback: (error: unknown, token?: string) => void): void
  setNotificationListener(listener: (data: unknown) => void): void
  setNotificationClickListener(listener: (data: unknown) => void): void
}

declare global {
  interface Window {
    Pushy?: PushPlugin
  }
}

const followedKey = 'followedLaunchTap'
const AT_ONCE_MS = 5000

/** The plugin tells each new listener, and so each page after a reload, of the tap that started the app. */
function withoutEcho(listener: (tap: unknown) => void): (tap: unknown) => void {
  const sinceStart = stopwatch()
  let followed = sessionStorage.getItem(followedKey)
  return (tap) => {
    const text = JSON.stringify(tap)
    const isEcho = text === followed
    if (followed === null && sinceStart() < AT_ONCE_MS) sessionStorage.setItem(followedKey, text)
    followed = ''
    if (!isEcho) listener(tap)
  }
}

/** Without the plugin, as in a browser, there is no token and everything else does nothing. */
export const pushFacility = {
  /** Reliable once `onInit` is done. */
  get isAvailable(): boolean {
    return window.Pushy !== undefined
  },

  setHost(host: string): void {
    window.Pushy?.setEnterpriseConfig(`https://${host}`, `ssl://${host}`)
  },

  start(): void {
    window.Pushy?.listen()
    window.Pushy?.toggleInAppBanner(true)
    window.Pushy?.setNotificationIcon('fcm_push_icon')
    window.Pushy?.toggleFCM(true)
  },

  /** Whether the phone lets the app show pushes; null where it cannot be asked. The push plugin has no such query. */
  async hasPermission(): Promise<boolean | null> {
    return hasPlugin('PhoneExtras') ? (await PhoneExtras.getNotificationPermission()).isEnabled : null
  },

  getToken(): Promise<string> {
    const plugin = window.Pushy
    if (!plugin) return absent('push service')
    return new Promise((resolve, reject) =>
      plugin.register((error, token = '') => {
        if (!error) resolve(token)
        else reject(new Error(typeof error === 'string' ? error : 'No push token', { cause: error }))
      }),
    )
  },

  /** For pushes that arrive while the app is in front. Replaces the listener set before. */
  onReceived(listener: () => void): void {
    window.Pushy?.setNotificationListener(listener)
  },

  /** Replaces the listener set before. */
  onTapped(listener: (data: unknown) => void): void {
    window.Pushy?.setNotificationClickListener(withoutEcho(listener))
  },
}
