import { WordedFailure } from '@/core/errors/WordedFailure'
import { t } from '@/i18n/lang'
import { truncate } from '@/lib/text'
import { textOnOneLine } from '@/ui/markup/inert'

/** Fields that hold words, and not a choice. */
const WORDS = ['title', 'headline', 'name', 'question', 'text']
const MOST_WORDS = 200

/** Shows what others have written, by the form's fields, before the member's words take its place. */
export function otherResponse(theirs: Readonly<Record<string, unknown>>): WordedFailure {
  const words = WORDS.map((name) => truncate(textOnOneLine(String(theirs[name] ?? '')), MOST_WORDS))
  const warning = t(
    'There was another response in the meantime. Please check before overwriting!',
    'checklist',
  )
  return new WordedFailure([...words.filter(Boolean), warning].join('\n\n'))
}
