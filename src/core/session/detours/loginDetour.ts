import { ajax } from '@/core/http/ajax'
import type { HttpAnswer, HttpFailure } from '@/core/http/request'
import { forgetEndedSession } from '../auth'
import { isHeldAt } from '../entryRoutes'
import { failureReasons } from '../LoginFailure'
import { setLoggedOut } from '../logout'
import { userCore } from '../userCore'
import { resend } from './resend'

/** Resolves when the member has logged in again, and rejects when that cannot be asked of them. */
type LoginOpener = () => Promise<unknown>

let openAbove: LoginOpener | undefined

/** The app asks for the login above the current screen, which keeps its input and hears how its requests end. */
export function setLoginOpener(opener: LoginOpener): void {
  openAbove = opener
}

/** Shared by all requests that have met the end of the session. */
let detour: Promise<unknown> | undefined

/** In the middle of a login the member is held at a step, which could not be completed any more. */
const isInStep = () => ['/importantSettings', '/reconfirmPrivacy'].some(isHeldAt)

/** The login screen says why the member is there. */
function startAnew(): void {
  void setLoggedOut({}, `/?error=${encodeURIComponent(failureReasons.sessionEnded)}`)
}

function isSessionGone(failure: HttpFailure): boolean {
  const isLogin = failure.config.url.includes('user/json-login')
  const hasNoUser = failure.status === 401 && failure.field('error').startsWith('no user')
  return hasNoUser && !isLogin && (userCore.get().ID !== 0 || isInStep())
}

async function askForLogin(openLogin: LoginOpener): Promise<void> {
  await forgetEndedSession()
  await openLogin()
}

/** Resolves in a new session of the same member. Where the login cannot be asked for, the app starts anew with it. */
export async function askToLogInAgain(): Promise<void> {
  try {
    if (!openAbove) throw new Error('There is no login to open')
    detour ??= askForLogin(openAbove).finally(() => (detour = undefined))
    await detour
  } catch (reason) {
    startAnew()
    throw reason
  }
}

/**
 * The server has ended the session. A member at work logs in again above their screen, and the request is sent again;
 * in the middle of a start there is nothing to keep, and the app goes back to the login screen.
 */
export function loginDetour(
  failure: HttpFailure,
  sessionID: string | undefined,
): Promise<HttpAnswer> | undefined {
  if (!isSessionGone(failure)) return undefined
  if (!openAbove || !userCore.isLoggedIn()) {
    startAnew()
    return undefined
  }
  // Its answer was under way while the member logged in again.
  if (!detour && sessionID !== ajax.getSI()) return resend(failure)

  return askToLogInAgain().then(
    () => resend(failure),
    () => Promise.reject(failure),
  )
}
