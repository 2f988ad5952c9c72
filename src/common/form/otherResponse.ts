import { WordedFailure } from '@/core/errors/WordedFailure'
import { t } from '@/i18n/lang'
import { truncate } from '@/lib/text'
import { textOnOneLine } from '@/ui/markup/inert'

export const WORDS = ['title', 'headline', 'name', 'question', 'text', 'body']
const MOST_WORDS = 200

/** Of a form's fields, those that hold words. */
const wordsAmong = (fields: object): Record<string, string> =>
  Object.fromEntries(
    Object.entries(fields).filter(([name, value]) => WORDS.includes(name) && typeof value === 'string'),
  )

/** Shows what others have written, by the form's fields, before the member's words take its place. */
export function otherResponse(theirs: object): WordedFailure {
  const words = Object.values(wordsAmong(theirs)).map((text) => truncate(textOnOneLine(text), MOST_WORDS))
  const warning = t(
    'There was another response in the meantime. Please check before overwriting!',
    'checklist',
  )
  return new WordedFailure([...words.map((text) => text && `“${text}”`), warning].join('\n\n').trim())
}
