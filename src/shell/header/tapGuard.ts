/** Tells a tap from the second half of a double tap. */
export function createTapGuard() {
  // By a clock that nobody can set.
  let endsAt = 0
  const isRunning = () => performance.now() < endsAt
  return {
    isRunning,

    /** Whether the tap counts. One that does keeps further taps out for the time given. */
    pass(milliseconds: number): boolean {
      if (isRunning()) return false
      endsAt = performance.now() + milliseconds
      return true
    },
  }
}
