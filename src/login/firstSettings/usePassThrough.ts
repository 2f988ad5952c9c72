import { ref, watch } from 'vue'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { useDialog } from '@/ui/dialogs/dialogs'

const LOOP_WINDOW_MS = 30_000

let lastPass = -Infinity

/**
 * Sends on a member of whom nothing is asked. A server that at once sends them back would make that a circle,
 * so the second time it is the member's choice.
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
