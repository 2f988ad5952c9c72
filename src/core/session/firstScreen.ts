import { within } from '@/lib/within'

const FIRST_SCREEN_MS = 2000
/** A request may never answer, and must not keep back those behind it. */
const LONGEST_TURN_MS = 10_000

let last: Promise<unknown> = Promise.resolve()

/**
 * For reads after a login that the first screen can do without. The phone sends only a few requests at a time. Those of
 * that screen go first, and these then go one after the other, so that whatever the member opens next finds a free line.
 */
export function behindFirstScreen(read: () => Promise<unknown>): void {
  setTimeout(() => {
    last = last.then(() => within(LONGEST_TURN_MS, read())).catch(() => undefined)
  }, FIRST_SCREEN_MS)
}
