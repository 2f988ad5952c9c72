import { ajax } from '@/core/http/ajax'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { zubs } from '@/core/zubs/zubs'
import { rootBus } from '@/lib/rootBus'
import { within } from '@/lib/within'
import { appOS, appVersion } from '@/platform/build'
import { outside } from '@/platform/outside'
import { dialogs } from '@/ui/dialogs/dialogs'
import { clearAuth, endSession } from './auth'
import LogoutCover from './LogoutCover.vue'
import type { LogoutAnswer } from './sessionInfo'
import { userCore } from './userCore'

/** The server's word matters only for where a sign-on provider ends its own session. */
const LONGEST_WAIT_MS = 10_000

type LogoutParams = Record<string, string | number | boolean>

let running: Promise<boolean> | undefined

/** Ends the session at the identity provider too, which then leads back to the app. True where that replaces the page. */
async function followRedirect(answer: LogoutAnswer | null | undefined): Promise<boolean> {
  if (!answer?.success || !answer.logoutRedirect) return false
  if (appOS.startsWith('browser')) return outside.replacePage(answer.logoutRedirect)
  const address = answer.logoutRedirect.replace(/([?&]returnto=)[^&]*/, '$1quivora://oauth')
  await within(LONGEST_WAIT_MS, outside.handOver(address))
  return false
}

/** Past the router, whose guards could hold a form open that can no longer be saved. `address` is that of a login screen. */
export function restart(address = '/'): void {
  router.options.history.replace(address)
  location.reload()
}

async function logOut(extra: LogoutParams, address?: string): Promise<boolean> {
  rootBus.emit('logoutProcess')
  dialogs.open(LogoutCover, {}, { persistent: true, outlivesScreen: true, rank: 'end' })
  appHistory.setStartupUrl('/home')
  zubs.set(null)
  userCore.setLoggedOut()

  // Whatever the server says, the session ends on this device, and before it is asked: whoever starts the app next
  // must not be this member. The request takes its headers from memory.
  await endSession()
  const request = ajax<LogoutAnswer | null>('user/logout', { params: { appOS, appVersion, ...extra } }).get()
  const answer = await within(
    LONGEST_WAIT_MS,
    request.catch(() => null),
  )
  await clearAuth()
  rootBus.emit('logoutComplete')
  userCore.clear()

  // What the services hold of this member ends with the page, which stays covered until then.
  if (!(await followRedirect(answer))) restart(address)
  return true
}

/**
 * Ends the session and reloads the app, which begins at the `address`. Calls made meanwhile share that logout; a later one resolves
 * false.
 */
export function setLoggedOut(extra: LogoutParams = {}, address?: string): Promise<boolean> {
  if (!running && userCore.isCleared()) return Promise.resolve(false)
  running ??= logOut(extra, address).finally(() => (running = undefined))
  return running
}
