import { hasPlugin } from './bridge'
import { PhoneExtras } from './phoneExtras'

export interface DeviceInfo {
  platform: 'Android' | 'iOS'
  manufacturer: string
  model: string
  /** The version of the operating system. */
  version: string
  uuid: string
  playStoreInstalled?: boolean
  /** The package that installed the app; none for a side-loaded one. */
  installer?: string
}

const storeInstallers = ['com.android.vending', 'com.google.market', 'com.google.android.feedback']

let facts: DeviceInfo | undefined

/** Read once, before `onInit` opens, so that everybody else can ask synchronously. Never fails. */
export async function loadDeviceInfo(): Promise<void> {
  if (!hasPlugin('Device')) return
  try {
    const { Device } = await import('@capacitor/device')
    const [info, { identifier }, installFacts] = await Promise.all([
      Device.getInfo(),
      Device.getId(),
      hasPlugin('PhoneExtras') ? PhoneExtras.getInstallFacts() : {},
    ])
    facts = {
      platform: info.platform === 'ios' ? 'iOS' : 'Android',
      manufacturer: info.manufacturer,
      model: info.model,
      version: info.osVersion,
      uuid: identifier,
      ...installFacts,
    }
  } catch (error) {
    console.warn('The device facts could not be read', error)
  }
}

/** Nothing in a browser. */
export function getDeviceInfo(): DeviceInfo | undefined {
  return facts
}

/** Null where the question has no meaning: anywhere but on an Android phone. */
export function getPlayStoreInstalled(): boolean | null {
  return facts?.platform === 'Android' ? (facts.playStoreInstalled ?? null) : null
}

export function getInstalledFromPlayStore(): boolean | null {
  return facts?.platform === 'Android' ? storeInstallers.includes(facts.installer ?? '') : null
}

export function isAndroidBrowser(): boolean {
  return /android/i.test(navigator.userAgent)
}

export function isIosBrowser(): boolean {
  return /iphone|ipad|ipod/i.test(navigator.userAgent)
}
