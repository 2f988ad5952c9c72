/*
 * Puts a poll form into pairs of label and value, with one pair for each answer.
 */
import { getDateTimeText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import { chosenLabel } from '@/ui/fields/choice'
import type { FormWords } from '../../form/formWords'
import type { ModalPoll } from './modalPoll'

/**
 * A function, so the labels are translated at each call.
 */
export const answerChoices = () => [
  { value: 1 as const, label: t('Single choice', 'poll') },
  { value: 0 as const, label: t('Multiple choice', 'poll') },
]

/**
 * The limit appears only for multiple choice: `choice` 3 gives "3", and null gives "∞".
 */
export const pollInWords = (poll: ModalPoll): FormWords => [
  [t('Question', 'poll'), poll.title],
  [t('Description', 'poll'), poll.text],
  ...poll.answers.map(({ text }) => [t('Answers', 'poll'), text] as const),
  [t('Answers', 'poll'), chosenLabel(answerChoices(), poll.choiceOption)],
  ...(poll.choiceOption ? [] : [[t('Most answers per person', 'poll'), poll.choice ?? '∞'] as const]),
  [t('Deadline', 'poll'), getDateTimeText(poll.deadline)],
  [t('Reminder', 'poll'), getDateTimeText(poll.reminder)],
]
