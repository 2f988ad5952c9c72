import { proxyRefs, ref } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { useLoadOnce } from '@/core/http/useLoad'
import { askToLogOut } from '@/core/session/askToLogOut'
import { user } from '@/core/session/user'
import { rootBus } from '@/lib/rootBus'
import { useDialog } from '@/ui/dialogs/dialogs'
import { followUpApi } from './followUpApi'

async function read() {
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
  const load = useLoadOnce(read)
  const { data: settings } = load
  /** The login goes on behind the screen, which takes a moment. */
  const isFinished = ref(false)

  function finish(): void {
    isFinished.value = true
    if (dialog) dialog.close(undefined)
    else rootBus.emit('importantSettingsComplete')
  }

  const logout = useAction(() => askToLogOut())

  return proxyRefs({
    settings,
    load,
    finish,
    isFinished,
    logout: logout.run,
    isLoggingOut: logout.isBusy,
  })
}
