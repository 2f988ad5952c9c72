import { ref } from 'vue'

/** A double tap is over by then; a member who has read the new label taps later. */
const GRACE_MS = 600

const isRunning = ref(false)
let timer: ReturnType<typeof setTimeout> | undefined

/**
 * When an answer gives a button another meaning, or moves another button under the finger, the second half of a
 * double tap would run that one too. Call `keepOut` on such a change: buttons that are `steady` then wait for a moment.
 */
export const secondTap = {
  get isKeptOut(): boolean {
    return isRunning.value
  },

  keepOut(): void {
    isRunning.value = true
    clearTimeout(timer)
    timer = setTimeout(() => (isRunning.value = false), GRACE_MS)
  },
}
