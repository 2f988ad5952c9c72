const MIN_DISTANCE = 50

/** Listeners that tell of a swipe to the side: 1 for the next, -1 for the previous. */
export function useSwipe(onSwipe: (direction: 1 | -1) => unknown) {
  let start: Touch | undefined

  return {
    touchstart: (event: TouchEvent) => {
      start = event.touches.length === 1 ? event.touches[0] : undefined
    },
    touchend: ({ changedTouches: [end] }: TouchEvent) => {
      if (!start || !end) return
      const [across, down] = [end.clientX - start.clientX, end.clientY - start.clientY]
      if (Math.abs(across) >= MIN_DISTANCE && Math.abs(across) > 2 * Math.abs(down))
        onSwipe(across < 0 ? 1 : -1)
    },
  }
}
