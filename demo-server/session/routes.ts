/*
 * Registers the endpoints for logging in and out, checking a session and verifying a PIN or
 * password. The identity check is handed to the API first; endpoints outside api.open get their
 * userID from it, while open ones look the session up themselves where they need it.
 */
import type { LogoutAnswer } from '@/core/session/sessionInfo'
import type { Api } from '../api'
import { memberOf } from '../hotel/hotel'
import { refuse } from '../refusals'
import { admit, findByName, newAccessToken } from './login'
import { appPolicyOf, describeSession, findSession, identify, sessionsOf } from './sessions'
import { signOnRoutes } from './signOn'

export function sessionRoutes(api: Api): void {
  const { demo } = api
  api.identifyWith((call) => identify(demo, call))
  signOnRoutes(api)

  api.open.post('user/json-login', ({ body }) => {
    const { appVersions } = appPolicyOf(demo)
    const member = findByName(demo, body.text('username')) ?? refuse('noUserFound', { appVersions })
    if (body.text('password') !== member.password) refuse('wrongPwd', { appVersions })
    return { ...admit(demo, member, body), accessToken: newAccessToken() }
  })

  api.open.post('user/sessionInfo.json', (call) => {
    const session = findSession(demo, call)
    // Having no session is an ordinary answer here, not a refusal.
    return session ? describeSession(demo, session) : { success: false, user: false }
  })

  api.open.get('user/logout', (call): LogoutAnswer => {
    const session = findSession(demo, call)
    if (!session) return { success: false }
    sessionsOf(demo).delete(session.ID)
    // A follow-up that is already pending stays. The note is kept on the member, so it outlives
    // the session deleted above and appears as info at the next login.
    if (call.query.flag('newPin')) memberOf(demo, session.userID).followUp ??= 'requireNewPin'

    const origin = `${call.request.protocol}://${call.request.host}`
    const signedOn = memberOf(demo, session.userID).record.passwordsDisabled
    return { success: true, logoutRedirect: signedOn ? `${origin}/idp/logout?returnto=${origin}` : undefined }
  })

  api.post('user/tokens', () => ({ success: true, accessToken: newAccessToken() }))

  api.post('user/checkPin', ({ body, userID }) => ({
    success: true,
    pinCorrect: body.text('pin') === memberOf(demo, userID).pin,
  }))

  api.post('user/checkPwd.json', ({ body, userID }) => ({
    success: true,
    istrue: body.text('pwd') === memberOf(demo, userID).password,
  }))

  api.open.post('user/requestNewPWD', ({ body }) => {
    // With only the surname "Berg", the name becomes " Berg", which findByName trims and compares
    // with whole names and logins.
    const name = body.has('name')
      ? body.text('name')
      : `${body.text('givenName', '')} ${body.text('surName')}`
    return findByName(demo, name) ? { success: true } : refuse('noUserFound')
  })
}
