/*
 * Runs the password login screen. Signing in goes through an input check, the login itself, the
 * setup of the session and the opening of the start screen, in that order, and a failure at any
 * point is shown by its reason. On creation it also decides whether the member should be on the
 * single sign-on screen instead.
 */
import { proxyRefs } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { openStartScreen } from '@/core/session/entryRoutes'
import { LoginFailure, reasonOf } from '@/core/session/LoginFailure'
import { user } from '@/core/session/user'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { useLastZub } from '../rememberedLogin'
import { useLoginState } from '../useLoginState'
import { findInputFault, prefersSso, type Credentials } from './loginRules'

export function useLoginCtrl() {
  const { showLogin, loginerror, showError, dismissError, whenNobodyIsIn } = useLoginState()

  const { run: login, isBusy } = useAction(
    async ({ name, password }: Credentials) => {
      dismissError()
      const fault = findInputFault(name, password)
      // Throwing sends a local fault down the same path as a failed login, so both reach
      // `showError`.
      if (fault) throw new LoginFailure(fault)
      const session = await user.login(name, password, true)
      await user.initSession(session.user)
      await openStartScreen(session)
    },
    (failure) => showError(reasonOf(failure)),
  )

  const isOnEntryPage = router.currentRoute.value.fullPath === '/'
  // Only the bare entry address redirects. Any other route to this screen stays on it, even for a
  // zub that prefers single sign-on.
  if (isOnEntryPage && prefersSso(zubGlobals.zub, appHistory.getStartupUrl()))
    void router.replace('/login/sso')
  else whenNobodyIsIn()

  return proxyRefs({
    zub: useLastZub(),
    showLogin,
    loginerror,
    isBusy,
    login,
    dismissError,
  })
}
