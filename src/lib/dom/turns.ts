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
