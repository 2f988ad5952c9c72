import { RefusedError } from '../http/answers'
import { HttpFailure } from '../http/request'

/** The server's own text about a failed or refused request; "" when it gave none. */
export function serverWords(failure: unknown): string {
  if (failure instanceof HttpFailure) return failure.field('error')
  return failure instanceof RefusedError ? failure.reason : ''
}
