import { WordedFailure } from '@/core/errors/WordedFailure'
import { t } from '@/i18n/lang'
import { truncate } from '@/lib/text'
import { toText } from '@/lib/wire'
import { textOnOneLine } from '@/ui/markup/inert'

/** The fields of a form that hold words. */
export const WORDS = ['title', 'headline', 'name', 'question', 'text', 'body']
const MOST_WORDS = 200

/** Whether a field says something in words, and not by a code such as "high". */
export const isInWords = (name: string, text: string): boolean => WORDS.includes(name) || /[\s<]/.test(text)

/** Shows what others have written, by the form's fields and in parts of them, before the member's words take its place. */
export function otherResponse(
  theirs: Readonly<Record<string, unknown>>,
  parts: readonly string[],
): WordedFailure {
  const texts = [...WORDS.map((name) => toText(theirs[name])), ...parts].map((text) =>
    truncate(textOnOneLine(text), MOST_WORDS),
  )
  const warning = t(
    'There was another response in the meantime. Please check before overwriting!',
    'checklist',
  )
  return new WordedFailure([...texts.filter(Boolean).map((text) => `“${text}”`), warning].join('\n\n'))
}
