import { WordedFailure } from '@/core/errors/WordedFailure'
import { t } from '@/i18n/lang'
import { truncate } from '@/lib/text'
import { textOnOneLine } from '@/ui/markup/inert'

const WORDS = ['title', 'headline', 'name', 'question', 'text', 'body']
const MOST_WORDS = 200

/** Of a form's fields, those that hold words. All forms of a kind have these alike. */
export const wordsAmong = (fields: object): Record<string, unknown> =>
  Object.fromEntries(Object.entries(fields).filter(([name]) => WORDS.includes(name)))

/** Shows what others have written, by the form's fields, before the member's words take its place. */
export function otherResponse(theirs: object): WordedFailure {
  const words = Object.values(wordsAmong(theirs)).map((text) => textOnOneLine(String(text ?? '')))
  const warning = t(
    'There was another response in the meantime. Please check before overwriting!',
    'checklist',
  )
  return new WordedFailure(
    [...words.filter(Boolean).map((text) => `“${truncate(text, MOST_WORDS)}”`), warning].join('\n\n'),
  )
}
