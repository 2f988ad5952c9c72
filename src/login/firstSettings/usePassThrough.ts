import { ref, watch } from 'vue'

const LOOP_WINDOW_MS = 30_000

let lastPass = -Infinity

/**
 * Goes on by itself when nothing is asked of the member. If the server sends them straight back, that would never end,
 * so the second time they have to tap a button.
 */
export function usePassThrough(isNothingAsked: () => boolean, finish: () => void) {
  const isStuck = ref(false)

  function passThrough(): void {
    lastPass = Date.now()
    isStuck.value = false
    finish()
  }

  watch(isNothingAsked, (isSo) => {
    if (!isSo) return
    isStuck.value = Date.now() - lastPass < LOOP_WINDOW_MS
    if (!isStuck.value) passThrough()
  })

  return { isStuck, passThrough }
}
