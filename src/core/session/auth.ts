import { isNativeHostAvailable, nativeBridge } from '@/core/host/nativeBridge'
import { ajax } from '@/core/http/ajax'
import { languageChoice } from '@/core/language/languageChoice'
import type { UserRecord } from '@/core/members/records'
import { localStorageCache } from '@/core/store/localStorageCache'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { rootBus } from '@/lib/rootBus'
import { appVersion } from '@/platform/build'
import { setCookie } from '@/platform/cookies'

export interface Credentials {
  sessionID?: string
  sessionIDHash?: string
  xsrf_token?: string
}

/** The login session as it is kept between runs of the app. */
export interface StoredSettings extends Credentials {
  stay_logged_in?: boolean
  user?: UserRecord
  homezubID?: number
}

const store = () => localStorageCache('')

export function getSettings(): Promise<StoredSettings | null> {
  return store().getItem<StoredSettings>('settings')
}

export function setSettings(settings: StoredSettings): Promise<void> {
  return store().setItem('settings', settings, { protect: true })
}

/** Never compressed, because the native host reads it straight from the web storage. */
export async function storeAccessToken(token: string | undefined): Promise<void> {
  if (token) await store().setItem('accessToken', token, { protect: true, compress: 'never' })
}

export function removeAccessToken(): void {
  store().removeItem('accessToken')
}

/** Stores a session for the next run of the app. */
export function storeAuth(
  { sessionID = '', sessionIDHash = '', xsrf_token }: Credentials,
  member: UserRecord,
  stayLoggedIn: boolean,
): Promise<void> {
  const settings: StoredSettings = stayLoggedIn
    ? {
        stay_logged_in: true,
        user: member,
        sessionID,
        homezubID: member.homezubID,
        sessionIDHash,
        xsrf_token,
      }
    : { stay_logged_in: false, xsrf_token }

  if (isNativeHostAvailable) {
    nativeBridge
      .setAuth({ ...settings, quivoraApp: appVersion })
      .catch((error: unknown) => console.warn('The host did not take the session', error))
  }
  return setSettings(settings)
}

/** Stores a session and sends its headers from now on. */
export function setAuth(credentials: Credentials, member: UserRecord, stayLoggedIn: boolean): void {
  void storeAuth(credentials, member, stayLoggedIn)

  const { sessionID = '', sessionIDHash = '', xsrf_token } = credentials
  const isNew = ajax.getSI() !== sessionID
  ajax.setUID(member.ID)
  ajax.setSI(sessionID)
  ajax.setSIHash(sessionIDHash)
  if (xsrf_token) ajax.setXSRF(xsrf_token)
  // The first read of the zub globals goes out without a zub, which leaves the choice to the server.
  void zubGlobals.promise.then(() => {
    if (ajax.getSI() === sessionID) ajax.setCurrentZub(member.homezubID)
  })
  if (isNew) zubGlobals.load()
  // Loaded while the server is asked, so that the first screen speaks it from the start.
  languageChoice.addLanguage(member.language, 'user')
  rootBus.emit('authComplete')
}

/** Resolves once the store no longer holds the session. */
export function clearAuth(): Promise<void> {
  ajax.setUID(null)
  ajax.setCurrentZub('')
  ajax.setSI('')
  ajax.setSIHash('')
  ajax.setXSRF('')
  languageChoice.resetLanguage()
  if (document.cookie) setCookie('SI', '', -1)
  return setSettings({})
}

/** A change of password brings a new token. It is stored too, since an offline start cannot ask for it. */
export async function renewXSRF({ xsrf_token }: Pick<Credentials, 'xsrf_token'>): Promise<void> {
  if (!xsrf_token) return
  ajax.setXSRF(xsrf_token)
  await setSettings({ ...(await getSettings()), xsrf_token })
}
