import { afterPaint } from './afterPaint'

/**
 * Gives turns to heavy pieces that are ready together. Each begins a frame after the one before, so that the first shows
 * without waiting for the others.
 */
export function turns(pause = afterPaint): () => Promise<void> {
  let last = Promise.resolve()
  return () => {
    const own = last
    last = own.then(pause)
    return own
  }
}

/** The same for pieces that begin at least so many milliseconds apart. */
export const turnsApart = (ms: number) => turns(() => new Promise((resolve) => setTimeout(resolve, ms)))
