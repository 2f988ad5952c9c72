/** Tells a tap from the second half of a double tap. */
export function createTapGuard() {
  let endsAt = 0
  const isRunning = () => Date.now() < endsAt
  return {
    isRunning,

    /** Whether the tap counts. One that does keeps further taps out for the time given. */
    pass(milliseconds: number): boolean {
      if (isRunning()) return false
      endsAt = Date.now() + milliseconds
      return true
    },
  }
}
