/**
 * Starts now, and tells how many milliseconds have passed: endless ones once the phone's clock was set back. The other clock,
 * which nobody can set, may stand still while the phone sleeps.
 */
export function stopwatch(): () => number {
  const [start, steadyStart] = [Date.now(), performance.now()]
  return () => {
    const time = Date.now() - start
    return time < 0 ? Infinity : Math.max(time, performance.now() - steadyStart)
  }
}
