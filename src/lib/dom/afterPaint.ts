/** A hidden page draws no frames, and must not hold up what waits for one. */
const LONGEST_WAIT_MS = 100

/** Resolves once the next frame is on the screen: for work that the answer to a tap need not wait for. */
export function afterPaint(): Promise<void> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => setTimeout(resolve))
    setTimeout(resolve, LONGEST_WAIT_MS)
  })
}
