/** A hidden page draws no frames, and must not hold up what waits for one. */
const LONGEST_WAIT_MS = 100

/**
 * Resolves once the next frame is on the screen: for work that the answer to a tap need not wait for. It is done at once when
 * the app is put away, since the phone may then end it.
 */
export function afterPaint(): Promise<void> {
  return new Promise((resolve) => {
    function end(): void {
      document.removeEventListener('visibilitychange', end)
      resolve()
    }
    requestAnimationFrame(() => setTimeout(end))
    setTimeout(end, LONGEST_WAIT_MS)
    document.addEventListener('visibilitychange', end)
  })
}
