import { ref } from 'vue'
import { afterPaint } from '@/lib/dom/afterPaint'

/** On a slow line the second half of a double tap can be this late. */
const GRACE_MS = 1000
/** How far from the first tap the second one can land, up or down. */
const REACH = 44

const isRunning = ref(false)
let turn = 0

/** How far down the screen the last two taps were. A press of a key has no place, and comes second only to another. */
const KEY = -Infinity
let taps: [before: number | undefined, last: number | undefined] = [undefined, undefined]
addEventListener('click', ({ detail, clientY }) => (taps = [taps[1], detail ? clientY : KEY]), {
  capture: true,
})

/**
 * When an answer gives a button another meaning, or moves another button under the finger, the second half of a
 * double tap would run that one too. Call `keepOut` on such a change: buttons that are `steady` then wait for a moment.
 * Those in a bar are, and the bar calls it (`useSteadyBar`).
 */
export const secondTap = {
  get isKeptOut(): boolean {
    return isRunning.value
  },

  /** The moment counts from when the change is on the screen. */
  async keepOut(): Promise<void> {
    const own = ++turn
    isRunning.value = true
    await afterPaint()
    setTimeout(() => {
      if (own === turn) isRunning.value = false
    }, GRACE_MS)
  },

  /** Whether the click is to be ignored. A finger that comes from elsewhere means what it taps. */
  isSecond({ detail, clientY }: MouseEvent): boolean {
    const [before = NaN] = taps
    return isRunning.value && (detail ? Math.abs(clientY - before) <= REACH : before === KEY)
  },

  /** Whether the last tap was at the height of something that has just come there. */
  wasAt(place: Element): boolean {
    const [, last = NaN] = taps
    const { top, height } = place.getBoundingClientRect()
    // A sheet that still slides in will come to rest within the screen.
    const restingTop = Math.min(top, innerHeight - height)
    return last >= restingTop - REACH && last <= restingTop + height + REACH
  },
}
