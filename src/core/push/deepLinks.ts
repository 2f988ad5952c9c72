import { router } from '@/core/navigation/router'
import { openAfterLogin } from '@/core/session/entryRoutes'
import { loginProcess } from '@/core/session/loginProcess'
import { userCore } from '@/core/session/userCore'
import { openedAddresses } from '@/platform/openedAddresses'
import { deepLinkTarget } from './deepLinkTarget'

function openRoute(route: string): void {
  if (!route.startsWith('/login/')) openAfterLogin(route)
  // The return from a sign-on means nothing to a member who is in.
  else if (!userCore.isLoggedIn()) void router.push(route)
}

/** A start-up step: turns the addresses that open the app into navigation. */
export function followDeepLinks(openAction: (actionID: string) => void): void {
  openedAddresses.listen((address) => {
    const target = deepLinkTarget(address)
    if (!target) return
    if ('route' in target) openRoute(target.route)
    // The server resolves an action only for a member, and the link may be what started the app.
    else void loginProcess().then(() => openAction(target.actionID))
  })
}
