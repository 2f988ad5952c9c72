import { computed, proxyRefs, ref } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { appHistory } from '@/core/navigation/appHistory'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { openStartScreen } from '@/core/session/entryRoutes'
import { LoginFailure, reasonOf } from '@/core/session/LoginFailure'
import { user } from '@/core/session/user'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { t } from '@/i18n/lang'
import { loginStore, useLastName, useLastZub } from '../rememberedLogin'
import { useLoginState } from '../useLoginState'
import { findInputFault, prefersSso } from './loginRules'

export function useLoginCtrl() {
  const { showLogin, loginerror, showError, dismissError, resumeSession } = useLoginState()
  const { username, clearName } = useLastName(routeParams.get('username'))
  const password = ref('')
  const isCapsLockOn = ref(false)

  const nameHint = computed(() =>
    username.value.includes('@') ? t('Please enter your name, not your email.', 'user') : undefined,
  )
  const passwordHint = computed(() => (isCapsLockOn.value ? t('Capslock is enabled.', 'user') : undefined))

  function checkLoginState({ key, shiftKey }: KeyboardEvent) {
    isCapsLockOn.value = /^\p{Lu}$/u.test(key) && !shiftKey
  }

  const { run: login, isBusy } = useAction(
    async () => {
      dismissError()
      const fault = findInputFault(username.value, password.value)
      if (fault) throw new LoginFailure(fault)

      const name = username.value.replace(/\s+/g, ' ')
      const session = await user.login(name, password.value, true)
      await user.initSession(session.user)
      await loginStore.setItem('name', name, { protect: true })
      await openStartScreen(session)
    },
    (failure) => showError(reasonOf(failure)),
  )

  const isOnEntryPage = router.currentRoute.value.fullPath === '/'
  if (isOnEntryPage && prefersSso(zubGlobals.zub, appHistory.getStartupUrl()))
    void router.replace('/login/sso')
  else resumeSession()

  return proxyRefs({
    zub: useLastZub(),
    showLogin,
    loginerror,
    username,
    password,
    nameHint,
    passwordHint,
    isBusy,
    login,
    clearName,
    dismissError,
    checkLoginState,
  })
}
