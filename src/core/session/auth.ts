import { isNativeHostAvailable, nativeBridge } from '@/core/host/nativeBridge'
import { ajax } from '@/core/http/ajax'
import { languageChoice } from '@/core/language/languageChoice'
import { toUser, type UserRecord } from '@/core/members/records'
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

export interface HeldSession {
  ID: string
  member: UserRecord
}

let held: HeldSession | undefined

/**
 * Whose session the page works in: nobody's before a login, and nobody's from the moment of a logout on. What comes late, be
 * it an answer or another login, counts only while this is still the one that it was asked for in.
 */
export const heldSession = (): HeldSession | undefined => held

/** Leaves the store alone, and the headers, which the page's last requests still need. */
export function letSessionGo(): HeldSession | undefined {
  const last = held
  held = undefined
  return last
}

const store = () => localStorageCache('')
/** Where the store has it. */
export const SESSION_KEY = 'settings'

export async function getSettings(): Promise<StoredSettings | null> {
  const stored = await store().getItem<StoredSettings>(SESSION_KEY)
  return stored?.user ? { ...stored, user: toUser(stored.user) } : stored
}

async function setSettings(settings: StoredSettings): Promise<void> {
  await store().setItem(SESSION_KEY, settings, { protect: true })
}

/** Never compressed, because the native host reads it straight from the web storage. */
export async function storeAccessToken(token: string | undefined): Promise<void> {
  if (token) await store().setItem('accessToken', token, { protect: true, compress: 'never' })
}

/** All tabs of a browser share the store: what another one has put there since stays. */
async function forgetSession(isOwn: (stored: StoredSettings) => boolean): Promise<void> {
  const stored = await getSettings()
  if (stored?.sessionID && !isOwn(stored)) return
  store().removeItem('accessToken')
  await setSettings({})
}

/** The server has ended the session. Whoever starts the app next must not be this member. */
export const forgetEndedSession = (): Promise<void> =>
  forgetSession(({ sessionID }) => sessionID === ajax.getSI())

/** The member logs out, and so of any newer session of theirs as well. */
export function endSession(): Promise<void> {
  const member = letSessionGo()?.member
  return forgetSession(({ user }) => user?.ID === member?.ID)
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

const isStored = async (sessionID: string) => (await getSettings())?.sessionID === sessionID

/** Stores a session and sends its headers from now on. One that is renewed meanwhile stays as forgotten as it is. */
export function setAuth(credentials: Credentials, member: UserRecord, stayLoggedIn: boolean): void {
  const { sessionID = '', sessionIDHash = '', xsrf_token } = credentials
  const isNew = held?.ID !== sessionID
  if (isNew) held = { ID: sessionID, member }
  const keep = () => storeAuth(credentials, member, stayLoggedIn)
  void (isNew ? keep() : isStored(sessionID).then((isKept) => (isKept ? keep() : undefined)))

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

/** Takes the session from the page, once the store has forgotten it. */
export async function clearAuth(): Promise<void> {
  letSessionGo()
  ajax.setUID(null)
  ajax.setCurrentZub('')
  ajax.setSI('')
  ajax.setSIHash('')
  ajax.setXSRF('')
  languageChoice.resetLanguage()
  if (document.cookie && !(await getSettings())?.sessionID) setCookie('SI', '', -1)
}

/** A change of password brings a new token. It is stored too, since an offline start cannot ask for it. */
export async function renewXSRF({ xsrf_token }: Pick<Credentials, 'xsrf_token'>): Promise<void> {
  if (!xsrf_token) return
  ajax.setXSRF(xsrf_token)
  if (await isStored(ajax.getSI())) await setSettings({ ...(await getSettings()), xsrf_token })
}
