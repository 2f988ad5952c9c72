/*
 * Turns touches into a pull distance that stays between 0 and `MAX_PULL`. A touch has to pass
 * `begin` first, since `pan` does nothing without `start`, and `panEnd` clears both for the next
 * one.
 */
import { computed, ref } from 'vue'
import { scrollParent } from './scrollParent'

export const MAX_PULL = 65

/** Dragging down from the very top: the spinner follows at half the distance, and a release at its end reloads. */
export function usePullGesture(onPull: () => void) {
  const distance = ref(0)
  let start: { x: number; y: number } | undefined

  function reset(): void {
    start = undefined
    distance.value = 0
  }

  return {
    distance: computed(() => distance.value),
    reset,

    begin: ({ touches, target }: TouchEvent): void => {
      const [touch] = touches
      const isAtTop = target instanceof Element && (scrollParent(target)?.scrollTop ?? window.scrollY) <= 0
      start = touch && touches.length === 1 && isAtTop ? { x: touch.clientX, y: touch.clientY } : undefined
    },

    pan: ({ touches: [touch] }: TouchEvent): void => {
      if (!start || !touch) return
      const down = touch.clientY - start.y
      // Sideways movement ends the pull only before it has got going: a first move of 20 across
      // and 10 down resets it, and later moves are ignored.
      const isOtherGesture = down < 0 || (!distance.value && Math.abs(touch.clientX - start.x) > down)
      if (isOtherGesture) reset()
      else distance.value = Math.min(down / 2, MAX_PULL)
    },

    panEnd: (): void => {
      if (distance.value >= MAX_PULL) onPull()
      reset()
    },
  }
}
