import { forgetLeft, leftForms, offerWords } from '@/common/form/kept/leftForms'
import { tKey } from '@/i18n/lang'
import { statusButtons } from '../answer/quest/statusButtons'
import { stateLabel } from '../questTexts'
import type { ChecklistResponseRecord } from '../records'

/** Many rooms have the same checklist. */
export const inItem = (title = '', questName = ''): string => [title, questName].filter(Boolean).join(': ')

/**
 * For an answer that no checklist takes any more, nor says so: its words can still be copied. A whole round of ticks may go with an
 * item, and is offered as one.
 */
export function offerGone(
  title = '',
  questName = '',
  { state, response, comment }: Pick<ChecklistResponseRecord, 'state' | 'response' | 'comment'>,
): void {
  const button = [...statusButtons.values()]
    .flat()
    .find(({ value, status }) => value === response && status === state)
  const words = [button ? '' : response, comment].filter(Boolean).join('\n')
  if (words) {
    offerWords(inItem(title, questName), words, 'gone')
    return
  }
  const former = leftForms.value.find(
    (left) => left.kind === 'words' && left.fate === 'gone' && left.title === title,
  )
  if (former) forgetLeft(former.ID)
  const tick = inItem(questName, button ? tKey(button.text, 'checklist') : stateLabel(state))
  offerWords(title, former ? `${former.words}\n${tick}` : tick, 'gone')
}
