import { isRecord } from '@/lib/wire'
import { isRefusal, RefusedError } from './answers'
import { HttpFailure } from './request'

/** Why a record cannot be had: it is not for this member, or there is none. */
export type Absence = 'forbidden' | 'gone'

const REASONS = new Map<unknown, Absence>([
  ['no access', 'forbidden'],
  ['NO_EVENT_FOUND', 'gone'],
])

/** As the server gives it in words, which hold whatever the status says. */
export function statedAbsence(failure: unknown): Absence | undefined {
  const answer = failure instanceof HttpFailure || failure instanceof RefusedError ? failure.data : undefined
  if (!isRecord(answer)) return undefined
  const reasons = [answer.error, answer.errors].flatMap((reason) =>
    isRecord(reason) ? Object.values(reason) : reason,
  )
  return reasons.map((reason) => REASONS.get(reason)).find(Boolean)
}

/** The same where the server may only refuse. */
export function absenceOf(failure: unknown): Absence | undefined {
  const stated = statedAbsence(failure)
  if (stated) return stated
  if (failure instanceof RefusedError) return isRefusal(failure.data) ? 'gone' : undefined
  if (!(failure instanceof HttpFailure)) return undefined
  return failure.status === 403 ? 'forbidden' : failure.status === 404 ? 'gone' : undefined
}

/** Whether a record could not be read because it is gone or not for this member, so that another try is in vain. */
export const meansNotFound = (failure: unknown): boolean => absenceOf(failure) !== undefined
