import { setting } from './settings'

/** The edition word. The browser app switches it by its host, so read it when it is needed. */
export const edition = { appType: setting('VITE_APP_TYPE') }

/** "android", "ios" or "browserapp". */
export const appOS = setting('VITE_APP_OS')

const branchname = setting('VITE_BRANCHNAME')
const isTestApp = appOS !== 'browserapp' && branchname !== '' && branchname !== 'undefined'

/** The backend branch that a test build talks to. */
export const testBranch = isTestApp && branchname

/** The protocol version that the server compares with the ones it requires. */
export const appVersion = 95

export const realAppVersion = '3.12.8'
export const androidBuild = 300203
export const iosBuild = 502
