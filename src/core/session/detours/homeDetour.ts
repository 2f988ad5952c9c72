import { ajax } from '@/core/http/ajax'
import { isFinalRefusal } from '@/core/http/refusals'
import type { HttpAnswer, HttpFailure } from '@/core/http/request'
import { within } from '@/lib/within'
import { sessionCheckFacts, webAppVersion } from '../clientFacts'
import type { SessionAnswer } from '../sessionInfo'
import { followHome } from '../upkeep/baseDataRefresher'
import { userCore } from '../userCore'
import { resend } from './resend'

const ENDPOINT = 'user/sessionInfo.json'
const INTERVAL_MS = 60_000
const LONGEST_WAIT_MS = 3000

let lastCheck = -Infinity
/** Shared by all requests that are refused meanwhile. */
let check: Promise<boolean> | undefined

/** Reports to the server, and learns whether the member has another home by now. Never rejects. */
export function checkSession(): Promise<boolean> {
  lastCheck = Date.now()
  // As at a login, without a zub: the one held may no longer be the member's.
  const request = ajax<SessionAnswer | null>(ENDPOINT, { headers: { 'X-Zub': '' } }).post({
    webAppVersion: webAppVersion(),
    ...sessionCheckFacts(),
  })
  check = within(LONGEST_WAIT_MS, request)
    .then((answer) => followHome(answer?.user))
    .catch(() => false)
    .finally(() => (check = undefined))
  return check
}

/**
 * What is sent for a member's former home is refused. So the server is asked for their home, once a minute at most, before a refusal
 * counts. If that is another one by now, the request is sent again.
 */
export function homeDetour(failure: HttpFailure): Promise<HttpAnswer> | undefined {
  const isDue = check !== undefined || Date.now() - lastCheck > INTERVAL_MS
  if (!isDue || !userCore.isLoggedIn() || !isFinalRefusal(failure)) return undefined
  if (failure.config.url.endsWith(ENDPOINT)) return undefined
  return (check ?? checkSession()).then((hasMoved) => (hasMoved ? resend(failure) : Promise.reject(failure)))
}
