/*
 * Finds out from a failed request which form fields the server refused as too long, checking each
 * level of the unknown value before reading it.
 */
import { t } from '@/i18n/lang'
import { isRecord } from '@/lib/wire'
import type { PostErrors } from './validate'

/**
 * The server's names on the left, the keys of the form's errors on the right. A name not listed
 * here is left out.
 */
const FIELDS = new Map<unknown, keyof PostErrors>([
  ['title', 'title'],
  ['text', 'content'],
  ['tags', 'tags'],
])

const dataOf = (failure: unknown) => (isRecord(failure) && isRecord(failure.data) ? failure.data : {})

/** The fields that are too long for the server. None for any other failure. */
export function refusedFields(failure: unknown): (keyof PostErrors)[] {
  const { error, dataValidation } = dataOf(failure)
  const fields = error === 'validationFailure' && isRecord(dataValidation) ? dataValidation.fields : []
  return (Array.isArray(fields) ? fields : []).flatMap((field: unknown) =>
    isRecord(field) && !field.valid ? (FIELDS.get(field.name) ?? []) : [],
  )
}

export const tooLongText = (): string =>
  t('The values are too long. Please check the highlighted areas.', 'news')
