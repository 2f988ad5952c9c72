import { computed, onScopeDispose, ref } from 'vue'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { autoLogin } from '@/core/session/autoLogin'
import { capitalised } from '@/i18n/capitalised'
import { tKey, t } from '@/i18n/lang'
import { edition, testBranch } from '@/platform/build'
import { onInit } from '@/platform/onInit'

/** The update screen is the answer to its refusal, and the sign-on screen shows the identity provider's own. */
const TELL_FOR_THEMSELVES = ['/newVersion', '/login/sso']

function wordReason(reason: string): string {
  if (reason !== 'wrongAppType') return capitalised(reason && tKey(reason, 'user'))
  return t('This app is for only for users of %title.', 'mobileApp', { '%title': edition.appType })
}

function testBuildNote(): string {
  if (!testBranch) return ''
  return t(
    'You are currently using a development test app, linked to the test backend branch: %branchname. Your device has to be connected to the VPN (e.g. in the office wifi) to acces this branch.',
    'user',
    { '%branchname': testBranch },
  )
}

/** What the password and the single-sign-on screen share: a form that shows once the automatic login has failed. */
export function useLoginState() {
  /** A key of the category "user". */
  const reason = ref(routeParams.get('error') ?? '')
  const showLogin = ref(false)
  const isDismissed = ref(false)
  let isLeft = false
  onScopeDispose(() => (isLeft = true))

  function showError(newReason: string) {
    // A login can fail after it has led through the first-login steps; it must not fail unseen there.
    if (isLeft && newReason && !TELL_FOR_THEMSELVES.includes(router.currentRoute.value.path)) {
      void router.replace({ path: '/login', query: { error: newReason } })
    }
    reason.value = newReason || reason.value
    isDismissed.value = false
    showLogin.value = true
  }

  function dismissError() {
    reason.value = ''
    isDismissed.value = true
  }

  /**
   * Two members must not log in beside each other: the form, and the token of a sign-on, wait until the automatic login has
   * found no session.
   */
  function whenNobodyIsIn(proceed: (reason: string) => unknown = showError) {
    onInit.ready(() => {
      void autoLogin.run().then((outcome) => {
        if (!outcome.loggedIn && !isLeft) void proceed(reason.value || outcome.reason)
      })
    })
  }

  const loginerror = computed(() =>
    isDismissed.value ? '' : [wordReason(reason.value), testBuildNote()].filter(Boolean).join(' '),
  )

  return { showLogin, loginerror, showError, dismissError, whenNobodyIsIn }
}
