/*
 * Sums up the form as rows of a label and a value for people to read. `articleInWords` finds the
 * words for a stored value in the same option lists that are exported here or come from
 * `reviewIntervalOptions`, so a value and its label are paired in one place. The review rows
 * depend on whether reviews are needed at all.
 */
import type { FormWords } from '@/common/form/formWords'
import { getDateText } from '@/core/dates/dateTexts'
import { handbookCategories } from '@/core/reference/handbookCategories'
import { t } from '@/i18n/lang'
import { chosenLabel } from '@/ui/fields/choice'
import { RIGHT_KINDS, type RightKind } from '../../article/articleSettings'
import { languageOf } from '../../article/languageName'
import { reviewIntervalOptions } from '../fields/reviewIntervals'
import { NOTIFY, RIGHT, type ArticleForm } from './articleForm'

export const notifyChoices = () => [
  { value: NOTIFY.nobody, label: t('Noone', 'handbook') },
  { value: NOTIFY.everybody, label: t('Everybody', 'handbook') },
  { value: NOTIFY.chosen, label: t('Individual selection', 'handbook') },
]

export const rightLabel = (kind: RightKind): string =>
  kind === 'read' ? t('Permitted to read', 'handbook') : t('Permitted to edit', 'handbook')

export function rightChoices(kind: RightKind) {
  // The order matters: the first text goes with `RIGHT.additional`, the second with
  // `RIGHT.restricted`.
  const [additional, restricted] =
    kind === 'read'
      ? [t('Additionally allow to read', 'handbook'), t('Restrict read access', 'handbook')]
      : [t('Additionally allow to edit', 'handbook'), t('Restrict edit access', 'handbook')]
  return [
    { value: RIGHT.inherited, label: t('Inherit from parent', 'handbook') },
    { value: RIGHT.additional, label: additional },
    { value: RIGHT.restricted, label: restricted },
  ]
}

/**
 * An interval of null matches the first option, which is labelled with the `reviewRate`: null with
 * "Monthly" shows that rate, while 90 shows the label for 90 days.
 */
function reviewInWords({ needReviews, reviewStartDate, reviewInterval, reviewRate }: ArticleForm): FormWords {
  if (!needReviews) return [[t('Review', 'handbook'), t('No review needed', 'handbook')]]
  return [
    [t('Review', 'handbook'), getDateText(reviewStartDate)],
    [t('Repeat', 'tasks'), chosenLabel(reviewIntervalOptions(reviewRate), reviewInterval)],
  ]
}

/**
 * A category of null is looked up as 0, and without a match it is called the main category. Rights
 * that the form leaves undefined are shown as inherited, although `saveBodyOf` sends nothing for
 * them. The language row carries the bare code as a third entry besides its name.
 */
export const articleInWords = (form: ArticleForm): FormWords => [
  [
    t('Category', 'handbook'),
    handbookCategories.find(form.category ?? 0)?.name ?? t('Main category', 'handbook'),
  ],
  [t('Title', 'handbook'), form.title],
  [t('Text', 'handbook'), form.text],
  [t('Language', 'handbook'), languageOf(form.lang), form.lang],
  [t('Further recipients', 'handbook'), chosenLabel(notifyChoices(), form.notifyChoice)],
  ...RIGHT_KINDS.map(
    (kind) =>
      [
        rightLabel(kind),
        chosenLabel(rightChoices(kind), form.rightChoice?.[kind] ?? RIGHT.inherited),
      ] as const,
  ),
  ...reviewInWords(form),
]
