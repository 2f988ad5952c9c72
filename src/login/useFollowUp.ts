import { proxyRefs, ref } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { ajax } from '@/core/http/ajax'
import { useLoad } from '@/core/http/useLoad'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { user } from '@/core/session/user'
import { rootBus } from '@/lib/rootBus'
import { useDialog } from '@/ui/dialogs/dialogs'
import { followUpApi } from './followUpApi'

async function read() {
  // After a reload the screen is there before the stored session is.
  if (!ajax.getSI()) await new Promise<void>((resolve) => rootBus.once('authComplete', resolve))
  const settings = await followUpApi.read()
  user.addLanguage(settings.language, 'user')
  return settings
}

/**
 * What the steps in the middle of a login share: their record, the way on and the way out. Of a member at work they are
 * asked in a dialog, above the screen.
 */
export function useFollowUp() {
  const dialog = useDialog()
  const ownPath = router.currentRoute.value.path
  const load = useLoad(read)
  const { data: settings } = load
  /** The login goes on behind the screen, which takes a moment. */
  const isFinished = ref(false)

  function finish(outcome?: { hasNewPin: boolean }): void {
    isFinished.value = true
    if (dialog) {
      dialog.close(undefined)
      return
    }
    if (appHistory.getStartupUrl() === ownPath) appHistory.setStartupUrl('/home')
    rootBus.emit('importantSettingsComplete', outcome)
    // Once the login has got through, nobody may be waiting to lead on.
    if (user.isLoggedIn()) void router.replace('/')
  }

  const logout = useAction(() => user.setLoggedOut())

  return proxyRefs({
    settings,
    load,
    finish,
    isFinished,
    logout: logout.run,
    isLoggingOut: logout.isBusy,
  })
}
