/*
 * Turns a failed moderation request into text for the member, preferring what the answer in the
 * failure's `data` says.
 */
import { failureText } from '@/core/errors/errorHandler'
import { t } from '@/i18n/lang'
import { isRecord } from '@/lib/wire'

function answerOf(failure: unknown): Record<string, unknown> {
  return isRecord(failure) && isRecord(failure.data) ? failure.data : {}
}

/** The server's own words where it gave any. */
export function reasonOf(failure: unknown): string {
  const { placeholderMessage, message, error } = answerOf(failure)
  const texts = [placeholderMessage, message, error].filter((text) => typeof text === 'string')
  // An empty text counts as none: with a message of '' and an error of 'Locked', the result is
  // 'Locked'.
  return texts.find(Boolean) ?? failureText(failure)
}

export function blockFailureText(failure: unknown, name: string): string {
  // The name is given by a function because a plain replacement string would have patterns such as
  // `$&` in it expanded.
  return answerOf(failure).placeholderUserID
    ? reasonOf(failure).replaceAll('%blockedUser', () => name)
    : `${t('Error during blocking process!', 'user')} ${reasonOf(failure)}`
}
