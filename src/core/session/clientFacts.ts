import { appOS, appVersion, edition } from '@/platform/build'
import { getDeviceInfo, getInstalledFromPlayStore, getPlayStoreInstalled } from '@/platform/device'
import { getDeviceId } from '@/platform/deviceId'

/** The number of the build that the page was served from; empty in the phone app. */
export function webAppVersion(): string {
  return /\/builds\/(\d+)\//.exec(document.querySelector('base')?.href ?? '')?.[1] ?? ''
}

function browserFacts() {
  // Browsers also name the ones that they descend from, so the more specific names come first.
  for (const name of ['Edg', 'Firefox', 'Chrome', 'Safari']) {
    const match = new RegExp(`${name}/((\\d+)[\\d.]*)`).exec(navigator.userAgent)
    if (match)
      return { browser: `${name === 'Edg' ? 'Edge' : name} ${match[2] ?? ''}`, browserVersion: match[1] }
  }
  return {}
}

/** What a login tells the server about the app and the device. */
export function loginFacts() {
  const device = getDeviceInfo()
  return {
    appType: edition.appType,
    version: appVersion,
    appOS,
    webAppVersion: webAppVersion(),
    manufacturer: device?.manufacturer,
    model: device?.model,
    deviceID: getDeviceId(),
    ...browserFacts(),
  }
}

/** What a session check tells it. */
export function sessionCheckFacts() {
  return {
    appType: edition.appType,
    installedFromPlayStore: getInstalledFromPlayStore(),
    playStoreInstalled: getPlayStoreInstalled(),
  }
}
