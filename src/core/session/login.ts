import { ajax } from '@/core/http/ajax'
import { toUser } from '@/core/members/records'
import { appHistory } from '@/core/navigation/appHistory'
import { setAuth, storeAccessToken } from './auth'
import { loginFacts } from './clientFacts'
import { checkIfOutDated, completeFollowUp, openStartScreen } from './entryRoutes'
import { requireFreshStart } from './initSession'
import { failureReasons, LoginFailure } from './LoginFailure'
import type { FollowUp, SessionAnswer, SessionInfo } from './sessionInfo'
import { message_broadcast } from './upkeep/memberChange'

const followUps: FollowUp[] = ['acceptionRequired', 'reconfirmPrivacy', 'requireNewPin']

async function authenticate(path: string, proof: object, stayLoggedIn: boolean): Promise<SessionInfo> {
  ajax.setCurrentZub('')
  const answer = await ajax<SessionAnswer | null>(path)
    .post({ ...proof, ...loginFacts() })
    .catch(() => {
      throw new LoginFailure(failureReasons.connection)
    })
  if (!answer) throw new LoginFailure(failureReasons.unknown)

  if (!answer.success || !answer.user || typeof answer.user !== 'object') {
    // A server may refuse an app for being too old. A login that succeeds leads to the update screen at its end.
    if (checkIfOutDated(answer)) void openStartScreen(answer)
    throw new LoginFailure(answer.error ?? failureReasons.unknown)
  }

  const member = toUser(answer.user)
  appHistory.setUserDefinedStartPageWhenNoOtherStartupPageIsSet(member)
  setAuth(answer, member, stayLoggedIn)
  message_broadcast({ command: 'login', user: member })
  return { ...answer, user: member }
}

/** Rejects with a `LoginFailure`. Resolves only after a follow-up step, if the server asks for one. */
export async function login(username: string, password: string, stayLoggedIn: boolean): Promise<SessionInfo> {
  const session = await authenticate('user/json-login', { username, password }, stayLoggedIn)
  await storeAccessToken(session.accessToken)
  if (session.info && followUps.includes(session.info)) {
    await completeFollowUp(session.info)
    requireFreshStart()
  }
  return session
}

/** Exchanges the token of a sign-on at the identity provider for a session. Otherwise like `login`. */
export async function ssoLogin(
  loginName: string,
  appToken: string,
  stayLoggedIn: boolean,
): Promise<SessionInfo> {
  const session = await authenticate('user/ssoLogin/finish', { loginName, appToken }, stayLoggedIn)
  if (session.jwtAuthEnabled) {
    ajax<{ accessToken?: string }>('user/tokens')
      .post({})
      .then(({ accessToken }) => storeAccessToken(accessToken))
      .catch(() => console.warn('No access token could be fetched'))
  }
  if (session.info && followUps.includes(session.info)) await completeFollowUp(session.info)
  return session
}
