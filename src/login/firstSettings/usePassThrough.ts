import { ref, watch } from 'vue'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { useDialog } from '@/ui/dialogs/dialogs'

const LOOP_WINDOW_MS = 30_000

let lastPass = -Infinity

/**
 * Goes on by itself when nothing is asked of the member. If the server sends them straight back, that would never end,
 * so the second time they have to tap a button.
 */
export function usePassThrough(isNothingAsked: () => boolean, finish: () => void) {
  const isStuck = ref(false)
  const isAtWork = useDialog() !== undefined

  function passThrough(): void {
    lastPass = Date.now()
    isStuck.value = false
    finish()
    if (!isAtWork) void router.replace(appHistory.getStartupUrl())
  }

  watch(isNothingAsked, (isSo) => {
    if (!isSo) return
    isStuck.value = Date.now() - lastPass < LOOP_WINDOW_MS
    if (!isStuck.value) passThrough()
  })

  return { isStuck, passThrough }
}
