/*
 * Finds out which fields of the form still lack something and gives a text for each. The form is
 * judged together with its surroundings, facts that it does not hold itself. An empty result means
 * that nothing is missing.
 */
import type { FieldErrors } from '@/common/form/useFormErrors'
import { t } from '@/i18n/lang'
import { NOTIFY, type ArticleForm } from './articleForm'

type ArticleField =
  'title' | 'text' | 'tags' | 'category' | 'comments' | 'recipientList' | 'reviewSetting' | 'selectReviewer'

export type ArticleErrors = FieldErrors<ArticleField>

/**
 * `categoryInvalid` comes in ready-made, so the check itself needs neither the session nor the
 * categories.
 */
interface Surroundings {
  hasFiles: boolean
  needsComment: boolean
  /** The member may not write in the chosen category. */
  categoryInvalid: boolean
}

export const noCategoryRight = (): string =>
  t(
    'You have selected a category where you have no permission to publish an article. Please select another category.',
    'handbook',
  )

export function validateArticle(form: ArticleForm, surroundings: Surroundings): ArticleErrors {
  const { hasFiles, needsComment, categoryInvalid } = surroundings
  // Each finding is a text or false. Recipients, start date and reviewer are asked for only while
  // the choice that needs them is on. `satisfies` makes the compiler demand an entry for every
  // field but `tags`, which has no check.
  const findings = {
    category: categoryInvalid && noCategoryRight(),
    title: !form.title.trim() && t('Please enter a title', 'handbook'),
    text: !form.text.trim() && !hasFiles && t('Please enter a text', 'handbook'),
    comments: needsComment && !form.comments.trim() && t('Comments required for version update', 'handbook'),
    recipientList:
      form.notifyChoice === NOTIFY.chosen &&
      !form.recipientList.length &&
      t('Select at least one recipient.', 'news'),
    reviewSetting:
      form.needReviews &&
      !form.reviewStartDate &&
      t('You need to select a start date for the review.', 'handbook'),
    selectReviewer:
      form.needReviews &&
      form.individualUserSelection &&
      !form.reviewRecipients.length &&
      t('Please select a reviewer.', 'handbook'),
  } satisfies Record<Exclude<ArticleField, 'tags'>, unknown>
  // Fields in order are removed altogether, so the keys that remain are just those in error.
  return Object.fromEntries(Object.entries(findings).filter(([, text]) => text))
}
