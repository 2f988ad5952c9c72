import { hasPlugin, unawaited } from './bridge'

const web = ['http:', 'https:']

/** What an address may be, by where it came from. Script and data addresses are never among them. */
const allowedSchemes = {
  web,
  webOrStore: [...web, 'market:', 'itms-apps:'],
  webOrContact: [...web, 'tel:', 'mailto:', 'sms:'],
}

export type AddressKind = keyof typeof allowedSchemes

/** The parsed address when it is absolute and of that kind, else null. */
export function checkAddress(address: string, kind: AddressKind = 'web'): URL | null {
  try {
    const url = new URL(address)
    return allowedSchemes[kind].includes(url.protocol) ? url : null
  } catch {
    return null
  }
}

const launch = (url: string) =>
  import('@capacitor/app-launcher').then(({ AppLauncher }) => AppLauncher.openUrl({ url }))

/** The ways out of the app. Each answers false, and does nothing, for an address that fails the check. */
export const outside = {
  /** In the phone's browser or the app that owns the scheme; in a browser, in a new window. */
  open(address: string, kind: AddressKind = 'web'): boolean {
    const url = checkAddress(address, kind)
    if (!url) return false
    if (hasPlugin('AppLauncher')) unawaited(launch(url.href))
    else window.open(url.href, '_blank', 'noopener,noreferrer')
    return true
  },

  /** Opens a web address ahead of a reload: resolves once the phone has taken it over, or has failed to. */
  async handOver(address: string): Promise<void> {
    const url = checkAddress(address)
    if (url && hasPlugin('AppLauncher')) await launch(url.href).catch(() => undefined)
    else outside.open(address)
  },

  /** In a named pop-up window, where the platform has windows. */
  openWindow(address: string, name: string, features: string): boolean {
    const url = checkAddress(address)
    if (!url) return false
    if (hasPlugin('AppLauncher')) unawaited(launch(url.href))
    else window.open(url.href, name, features)
    return true
  },

  /** In place of the app's own page, as for a sign-on in the browser. */
  replacePage(address: string): boolean {
    const url = checkAddress(address)
    if (url) location.replace(url.href)
    return url !== null
  },
}
