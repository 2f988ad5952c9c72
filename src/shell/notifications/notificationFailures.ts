import { HttpFailure } from '@/core/http/request'
import { t, tKey } from '@/i18n/lang'

/** No network and an ended session are dealt with elsewhere. */
function isExpected(failure: HttpFailure): boolean {
  return failure.status <= 0 || (failure.status === 401 && failure.field('error').startsWith('no user'))
}

/** The number of failed loads in a row after this one. The poll runs unasked, so only the console hears of it. */
export function countFailure(error: unknown, failuresBefore: number): number {
  if (error instanceof HttpFailure) {
    if (isExpected(error)) return failuresBefore
    if (error.status === 400 && error.field('message')) {
      console.warn(tKey(error.field('message'), 'mobileApp'))
      return failuresBefore
    }
  }
  if (failuresBefore === 1) console.warn(t('Error loading notifications', 'mobileApp'))
  return failuresBefore + 1
}
