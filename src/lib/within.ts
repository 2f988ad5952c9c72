/**
 * The outcome, or nothing once it has taken that many milliseconds. For what may not wait for ever on a request, which
 * has no time limit of its own and goes on meanwhile.
 */
export function within<Outcome>(ms: number, outcome: Promise<Outcome>): Promise<Outcome | undefined> {
  return Promise.race([outcome, new Promise<undefined>((resolve) => setTimeout(resolve, ms))])
}
