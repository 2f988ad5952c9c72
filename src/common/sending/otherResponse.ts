import { WordedFailure } from '@/core/errors/WordedFailure'
import { t } from '@/i18n/lang'
import { truncate } from '@/lib/text'
import { textOnOneLine } from '@/ui/markup/inert'

const MOST_WORDS = 200

/** Others have written something that a save would replace. The member reads it first, and only then may `agree` to that. */
export class OtherResponse extends WordedFailure {
  constructor(
    theirs: readonly string[],
    readonly agree: () => void,
  ) {
    const texts = theirs.map((words) => truncate(textOnOneLine(words), MOST_WORDS)).filter(Boolean)
    const warning = t(
      'There was another response in the meantime. Please check before overwriting!',
      'checklist',
    )
    super([...texts.map((text) => `“${text}”`), warning].join('\n\n'))
  }
}
