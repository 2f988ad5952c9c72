import { ajax } from '@/core/http/ajax'
import { isFinalRefusal } from '@/core/http/refusals'
import { transport } from '@/core/http/transport'
import { appEvents } from '@/platform/appEvents'
import { onInit } from '@/platform/onInit'
import { sessionCheckFacts, webAppVersion } from '../clientFacts'
import type { SessionAnswer } from '../sessionInfo'
import { userCore } from '../userCore'
import { followHome } from './baseDataRefresher'

const INTERVAL_MS = 60_000

const utcDate = () => new Date().toISOString().slice(0, 10)

let lastCheck = -Infinity

function checkSession(): void {
  lastCheck = Date.now()
  ajax<SessionAnswer | null>('user/sessionInfo.json')
    .post({ webAppVersion: webAppVersion(), ...sessionCheckFacts() })
    .then((answer) => followHome(answer?.user))
    .catch(() => undefined)
}

/**
 * Reports to the server once on each new day that the app stays open, and learns whether the member has another home by now. That
 * may also be why something is refused.
 */
export function startDailyCheck(): void {
  let lastDate = utcDate()

  function check(): void {
    if (utcDate() === lastDate || userCore.isCleared()) return
    lastDate = utcDate()
    checkSession()
  }

  setInterval(check, INTERVAL_MS)
  onInit.ready(() => appEvents.on('resume', check))
  transport.intercept({
    onFailure(failure) {
      const isDue = userCore.isLoggedIn() && Date.now() - lastCheck > INTERVAL_MS
      if (isDue && isFinalRefusal(failure)) checkSession()
      return undefined
    },
  })
}
