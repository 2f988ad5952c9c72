import { appOS, edition } from '@/platform/build'
import { getInstalledFromPlayStore, isAndroidBrowser } from '@/platform/device'
import { setting } from '@/platform/settings'

const MAIN_EDITION = 'quivora'
const EDITIONS_WITH_OWN_APP = ['vorlane', 'grendo', 'ubax']

function storePage(os: 'android' | 'ios', appType: string): string {
  const app = (EDITIONS_WITH_OWN_APP.includes(appType) ? appType : MAIN_EDITION).toUpperCase()
  return os === 'android'
    ? `market://details?id=${setting(`VITE_ANDROID_PACKAGE_${app}`)}`
    : setting(`VITE_IOS_STORE_PAGE_${app}`)
}

/** Where this edition's newest version is to be had. */
export function updatePage(): string {
  return storePage(isAndroidBrowser() ? 'android' : 'ios', edition.appType)
}

/** Where the built-in banner sends those who should switch apps. */
export function switchAppPage(): string {
  if (appOS === 'ios') return storePage('ios', MAIN_EDITION)
  return getInstalledFromPlayStore() ? storePage('android', MAIN_EDITION) : setting('VITE_APP_INFO_PAGE')
}
