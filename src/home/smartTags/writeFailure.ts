/*
 * Chooses the text for a failed write: a failed or refused request is told as a tag that could not
 * be created, anything else as a failure to write the NFC tag.
 */
import { HttpFailure } from '@/core/http/request'
import { RefusedError } from '@/core/http/answers'
import { t } from '@/i18n/lang'

export const cannotWriteText = () => t('This device cannot write NFC tags.', 'mobileTags')

export function writeFailureText(failure: unknown): string {
  return failure instanceof HttpFailure || failure instanceof RefusedError
    ? t('The smartTag could not be created.', 'mobileTags')
    : t('The NFC tag could not be written.', 'mobileTags')
}
