import { HttpFailure } from '@/core/http/request'
import { mark } from '@/i18n/lang'
import { isRecord } from '@/lib/wire'
import type { RespondError } from '../wire'

const NOT_SAVED = mark('The answer could not be saved. Please try again.', 'checklist')

const TEXTS: Partial<Record<string, string>> = {
  userIsNotARecipient: 'NOT_ALLOWED_TO_CHECK',
  noChangeAllowed: 'NOT_ALLOWED_TO_CHANGE_FOREIGN_CHECK',
  otherResponseInMeantime: mark(
    'There was another response in the meantime. Please check before overwriting!',
    'checklist',
  ),
  measurementForNonMetering: mark('The Asset is not a metering device!', 'checklist'),
  notCompletableYet: mark(
    'Start of task has been restricted, you can not work on the checklist yet.',
    'checklist',
  ),
  expired: mark('Task has expired ', 'checklist'),
}

function isRespondError(value: unknown): value is RespondError {
  return isRecord(value) && typeof value.key === 'string'
}

export function errorsOf(failure: unknown): RespondError[] {
  const errors = isRecord(failure) && isRecord(failure.data) ? failure.data.errors : undefined
  return Array.isArray(errors) ? errors.filter(isRespondError) : []
}

export function errorText({ key, description }: RespondError): string {
  const isDescribed = key === 'discarded' || key === 'needNoteInProblem'
  return (isDescribed ? description : TEXTS[key]) ?? NOT_SAVED
}

/** The item has been passed on, or its member has lost the right to answer. */
export const isNotTheirs = (failure: unknown): boolean =>
  errorsOf(failure).some(({ key }) => key === 'userIsNotARecipient')

/** The answer is a colleague's, to which this member can add nothing. */
export const isTaken = (failure: unknown): boolean =>
  errorsOf(failure).some(({ key }) => key === 'noChangeAllowed')

/** Whether the server says what is wrong with the answer. Otherwise it may be taken at another try. */
export const isExplained = (failure: unknown): boolean =>
  errorsOf(failure).some((error) => errorText(error) !== NOT_SAVED)

/** Never empty: an answer is not taken back without a word. */
export function refusalTexts(failure: unknown): string[] {
  const texts = new Set(errorsOf(failure).map(errorText))
  const plain = failure instanceof HttpFailure ? failure.field('error') : ''
  return texts.size ? [...texts] : [plain.includes(' ') ? plain : NOT_SAVED]
}
