import { ajax } from '@/core/http/ajax'
import { toUser } from '@/core/members/records'
import { appHistory } from '@/core/navigation/appHistory'
import { pinCheck } from '@/core/pin/pinCheck'
import { localStorageCache } from '@/core/store/localStorageCache'
import { rootBus } from '@/lib/rootBus'
import { within } from '@/lib/within'
import { toFlag } from '@/lib/wire'
import { heldSession, setAuth, storeAccessToken, storeAuth } from './auth'
import { loginFacts } from './clientFacts'
import { askToConfirmStep } from './detours/confirmationDetour'
import { checkIfOutDated, completeFollowUp, openStartScreen } from './entryRoutes'
import { initSession, requireFreshStart } from './initSession'
import { failureReasons, LoginFailure } from './LoginFailure'
import { restart } from './logout'
import { isMember, type FollowUp, type SessionAnswer, type SessionInfo } from './sessionInfo'
import { userCore } from './userCore'
import { message_broadcast } from './upkeep/memberChange'

const LONGEST_WAIT_MS = 60_000

const followUps: FollowUp[] = ['acceptionRequired', 'reconfirmPrivacy', 'requireNewPin']

type Proof = { username: string; password: string } | { loginName: string; appToken: string }

async function openSession(path: string, proof: Proof): Promise<SessionInfo> {
  const before = heldSession()
  ajax.setCurrentZub('')
  const request = ajax<SessionAnswer | null>(path).post({ ...proof, ...loginFacts() })
  const answer = await within(LONGEST_WAIT_MS, request).catch(() => undefined)
  // Somebody else has logged in or out while this was on its way.
  if (heldSession() !== before) throw new LoginFailure('')
  if (answer === undefined) throw new LoginFailure(failureReasons.connection)
  if (!answer) throw new LoginFailure(failureReasons.unknown)

  if (!toFlag(answer.success) || !isMember(answer.user)) {
    // A server may refuse an app for being too old. A login that succeeds leads to the update screen at its end.
    if (checkIfOutDated(answer)) void openStartScreen(answer)
    throw new LoginFailure(answer.error || failureReasons.unknown)
  }

  const member = toUser(answer.user)
  // The next login proposes it. A single sign-on goes without one, and leaves none of a colleague's.
  const name = 'username' in proof ? proof.username : ''
  void localStorageCache('login').setItem('name', name, { protect: true })
  message_broadcast({ command: 'login', user: member })
  return { ...answer, user: member }
}

async function authenticate(path: string, proof: Proof, stayLoggedIn: boolean): Promise<SessionInfo> {
  const session = await openSession(path, proof)
  appHistory.setUserDefinedStartPageWhenNoOtherStartupPageIsSet(session.user)
  setAuth(session, session.user, stayLoggedIn)
  return session
}

/** Rejects with a `LoginFailure`. Resolves only after a follow-up step, if the server asks for one. */
export async function login(username: string, password: string, stayLoggedIn: boolean): Promise<SessionInfo> {
  const session = await authenticate('user/json-login', { username, password }, stayLoggedIn)
  await storeAccessToken(session.accessToken)
  if (session.info && followUps.includes(session.info)) {
    session.user = await completeFollowUp(session.info, session.user)
    requireFreshStart()
  }
  return session
}

/** What the server asks of a member who has logged in at work opens above their screen, once the login has closed. */
async function followInfo(session: SessionInfo): Promise<void> {
  let member = session.user
  if (session.info && followUps.includes(session.info)) {
    await askToConfirmStep(session.info)
    member = userCore.get()
  }
  // Base data and push registration belong to a session. What is there will do if this fails.
  initSession(member).catch(() => undefined)
  if (checkIfOutDated(session) && toFlag(session.appVersions?.forceUpdate)) await openStartScreen(session)
}

/**
 * Goes on with the member's work in a new session. False when somebody else has logged in: the app then starts anew as
 * theirs, since nothing that it holds may be sent under another name. Rejects with a `LoginFailure`.
 */
export async function loginAgain(username: string, password: string): Promise<boolean> {
  const session = await openSession('user/json-login', { username, password })
  await storeAccessToken(session.accessToken)
  if (session.user.ID !== userCore.get().ID) {
    await storeAuth(session, session.user, true)
    pinCheck.unlockNextStart()
    rootBus.emit('logoutProcess')
    userCore.clear()
    restart()
    return false
  }
  setAuth(session, session.user, true)
  pinCheck.unlock(password)
  followInfo(session).catch(() => undefined)
  return true
}

/** Exchanges the token of a sign-on at the identity provider for a session. Otherwise like `login`. */
export async function ssoLogin(
  loginName: string,
  appToken: string,
  stayLoggedIn: boolean,
): Promise<SessionInfo> {
  const session = await authenticate('user/ssoLogin/finish', { loginName, appToken }, stayLoggedIn)
  if (toFlag(session.jwtAuthEnabled)) {
    const held = heldSession()
    ajax<{ accessToken?: string }>('user/tokens')
      .post({})
      .then(({ accessToken }) => (heldSession() === held ? storeAccessToken(accessToken) : undefined))
      .catch(() => console.warn('No access token could be fetched'))
  }
  if (session.info && followUps.includes(session.info))
    session.user = await completeFollowUp(session.info, session.user)
  return session
}
