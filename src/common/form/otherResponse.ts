import { WordedFailure } from '@/core/errors/WordedFailure'
import { t } from '@/i18n/lang'
import { truncate } from '@/lib/text'
import { toText } from '@/lib/wire'
import { textOnOneLine } from '@/ui/markup/inert'

/** The fields of a form that hold words. */
export const WORDS = ['title', 'headline', 'name', 'question', 'text', 'body']
const MOST_WORDS = 200

/** Shows what others have written, by the form's fields, before the member's words take its place. */
export function otherResponse(theirs: Readonly<Record<string, unknown>>): WordedFailure {
  const texts = WORDS.map((name) => truncate(textOnOneLine(toText(theirs[name])), MOST_WORDS))
  const warning = t(
    'There was another response in the meantime. Please check before overwriting!',
    'checklist',
  )
  return new WordedFailure([...texts.filter(Boolean).map((text) => `“${text}”`), warning].join('\n\n'))
}
