/** Much longer than a busy phone takes for a frame: a timer that is due goes ahead of it. */
const LONGEST_WAIT_MS = 1000

/**
 * Resolves once the next frame is on the screen: for work that the answer to a tap need not wait for. It is done at once when
 * the app is put away, since the phone may then end it.
 */
export function afterPaint(): Promise<void> {
  const page = document
  return new Promise((resolve) => {
    function end(): void {
      // The last timer may outlive a test's document.
      page.removeEventListener('visibilitychange', end)
      resolve()
    }
    requestAnimationFrame(() => setTimeout(end))
    // A hidden page draws no frames, and must not hold up what waits for one.
    setTimeout(end, page.hidden ? 0 : LONGEST_WAIT_MS)
    page.addEventListener('visibilitychange', end)
  })
}
