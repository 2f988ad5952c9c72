/*
 * Drives a single sign-on login from the typed name to the finished session. The start action asks
 * how the name signs on and sends the member to the provider. The way back leads to finish, either
 * from a token in the route or a pending sign-on once the automatic login has found no session, or
 * from the app's resume event.
 */
import { computed, onScopeDispose, proxyRefs, ref } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { failureReasons, LoginFailure, reasonOf } from '@/core/session/LoginFailure'
import { mark } from '@/i18n/lang'
import { appEvents } from '@/platform/appEvents'
import { outside } from '@/platform/outside'
import { loginStore, useLastZub } from '../rememberedLogin'
import { useLoginState } from '../useLoginState'
import { finishSignOn, hasPendingSignOn, redirectToSso, startSignOn } from './signOn'

/** After this long, a sign-on that hangs gives the form back. */
const PATIENCE = 15_000

export function useSsoLoginCtrl() {
  const { showLogin, loginerror, showError, dismissError, whenNobodyIsIn } = useLoginState()
  const loginName = ref(routeParams.get('loginName') ?? '')
  const isFinishing = ref(false)
  let forgottenPWUrl: string | undefined
  let isAwayAtProvider = false
  let patience: ReturnType<typeof setTimeout> | undefined
  onScopeDispose(() => clearTimeout(patience))

  const start = useAction(
    async () => {
      dismissError()
      if (!loginName.value) throw new LoginFailure(mark('Please enter your SSO credentials.', 'user'))

      const { loginType, authType, loginRedirect = '', partnerCI } = await startSignOn(loginName.value)
      if (loginType !== 'singleSignOn' || !authType) return
      // Kept before the redirect, so the link also works when leaving fails.
      forgottenPWUrl = partnerCI?.forgottenPWUrl

      const type = authType.toLowerCase()
      const returnsWithToken = ['saml', 'oauth'].includes(type)
      const hasLeft = returnsWithToken
        ? await redirectToSso(loginRedirect, type, loginName.value)
        : outside.replacePage(loginRedirect)
      // Only a saml or oauth redirect is finished on resume: "SAML" becomes "saml" and sets this,
      // while any other type just replaces the page.
      isAwayAtProvider = hasLeft && returnsWithToken
      if (!hasLeft) throw new LoginFailure(failureReasons.unknown)
    },
    (failure) => showError(reasonOf(failure)),
  )

  function finish(tokenOfAddress?: string) {
    const giveFormBack = (reason: string) => {
      isFinishing.value = false
      showError(reason)
    }
    isFinishing.value = true
    // The empty reason brings the form back without overwriting a message already set.
    patience = setTimeout(() => giveFormBack(''), PATIENCE)
    finishSignOn(tokenOfAddress).catch((failure: unknown) => giveFormBack(reasonOf(failure)))
  }

  const { appToken, error } = routeParams.all()
  whenNobodyIsIn(async (reason) => {
    // After the identity provider's refusal the stored token stays for the next try.
    if (!error && (appToken || (await hasPendingSignOn()))) finish(appToken)
    else showError(reason)
  })

  appEvents.on('resume', () => {
    if (isAwayAtProvider) finish()
    // Cleared on the first resume, so switching apps later does not finish the same sign-on again.
    isAwayAtProvider = false
  })

  return proxyRefs({
    zub: useLastZub(),
    showLogin,
    loginerror,
    loginName,
    isBusy: computed(() => start.isBusy.value || isFinishing.value),
    dismissError,
    login: () => {
      // Finishing runs outside the start action, whose own busy state does not cover it.
      if (!isFinishing.value) void start.run()
    },
    clearName: () => {
      loginName.value = ''
      loginStore.removeItem('loginName')
    },
    openForgotPW: () => {
      // Until a start has delivered an address, or when it cannot be opened, the app's own page is
      // used.
      if (!forgottenPWUrl || !outside.open(forgottenPWUrl)) void router.push('/user/forgotPWD')
    },
  })
}
