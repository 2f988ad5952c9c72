const FIRST_SCREEN_MS = 2000

/**
 * For reads after a login that the first screen can do without. The phone sends only a few requests at a time, and those of
 * that screen go first.
 */
export function behindFirstScreen(read: () => unknown): void {
  setTimeout(() => void read(), FIRST_SCREEN_MS)
}
