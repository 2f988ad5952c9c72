import { isRefusal, RefusedError } from './answers'
import { HttpFailure } from './request'

/** Whether a record could not be read because it is gone or not for this member, so that another try is in vain. */
export function meansNotFound(failure: unknown): boolean {
  if (failure instanceof RefusedError) return isRefusal(failure.data)
  return failure instanceof HttpFailure && [403, 404].includes(failure.status)
}
