import { RefusedError } from './answers'
import { statedAbsence } from './meansNotFound'
import { HttpFailure } from './request'

/** These say nothing about what was sent: it may well be taken at the next try. */
const PASSING_STATUSES = [401, 408, 429]

/** Also when the answer was lost: the server may have taken what was sent. */
export function isLackOfNetwork(failure: unknown): boolean {
  return failure instanceof HttpFailure && failure.status <= 0
}

/** The server will not take this, however often it is sent. */
export function isFinalRefusal(failure: unknown): boolean {
  if (statedAbsence(failure)) return true
  // An empty answer refuses nothing.
  if (!(failure instanceof HttpFailure)) return failure instanceof RefusedError && failure.data !== ''
  return failure.status >= 400 && failure.status < 500 && !PASSING_STATUSES.includes(failure.status)
}

/** The item is no longer as it was on show. */
export function isOutdated(failure: unknown): boolean {
  if (!(failure instanceof HttpFailure)) return isFinalRefusal(failure)
  return failure.field('errors') === 'INVALID_ACTION' || (isFinalRefusal(failure) && failure.status !== 403)
}

/** Gives nothing if the server refuses the request. Rejects while nobody can say. */
export const unlessRefused = <Answer>(request: Promise<Answer>): Promise<Answer | undefined> =>
  request.catch((failure: unknown) => {
    if (!isFinalRefusal(failure)) throw failure
    return undefined
  })
