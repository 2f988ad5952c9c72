/*
 * Checks a post form before it is sent and gives a message for each field that stops it.
 * `validatePost` runs every check that the kind asks for, and each yields either a text or
 * something falsy. The falsy ones are dropped at the end, so an empty object means that the form
 * may go out.
 */
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import type { PostKind } from '../../post/postKinds'
import { VISIBILITY } from '../../post/postRecord'
import { postFormKinds } from '../formKinds'
import { nowInSeconds, publicationTimeOf, type PostForm } from './postForm'

/** What is missing or wrong, in words for the member. */
export type PostErrors = Partial<
  Record<
    'recipientList' | 'isPublic' | 'category' | 'title' | 'text' | 'tags' | 'publishTime' | 'deactivateOn',
    string
  >
>

interface Surroundings {
  isNew: boolean
  hasFiles: boolean
}

/** A post that was planned before may have come out while it was being edited. */
function isTooLate(form: PostForm, isNew: boolean): boolean {
  if (form.publishTime !== 'datetime') return false
  // A new post is judged by the time it would be sent with, an existing one by its
  // `newCreateTime`, where null passes.
  const time = isNew ? publicationTimeOf(form) : form.newCreateTime
  return time !== null && time < nowInSeconds()
}

/** A new post that ends before it comes out would go to the archive without having been read. */
function endError(form: PostForm): string | false {
  if (form.deactivate !== 'datetime') return false
  const end = form.deactivateOn ?? 0
  // A missing end counts as 0 and so fails here, as does an end at this very second.
  if (end <= nowInSeconds()) return t('Please choose a time in the future.', 'tasks')
  // An end at the same second as the publication is refused too, since the comparison includes
  // equality.
  const isEarly = form.publishTime === 'datetime' && end <= publicationTimeOf(form)
  return isEarly && t('The end must be after the start.', 'calendar')
}

export function validatePost(kind: PostKind, form: PostForm, { isNew, hasFiles }: Surroundings): PostErrors {
  const { canReachEveryone, hasSchedule, needsText, texts } = postFormKinds[kind]
  const { title, content, chooseVisibility } = texts()
  const needsRecipients = !canReachEveryone || form.public !== VISIBILITY.everyone
  const findings = {
    recipientList:
      needsRecipients && !form.recipientList.length && t('Select at least one recipient.', 'news'),
    isPublic: form.public < 0 && chooseVisibility,
    category:
      kind === 'idea' &&
      !zubs.getIdeaCategory(form.zubID, form.categoryID ?? 0) &&
      t('Select a category.', 'ideas'),
    title: !form.title.trim() && title,
    text: !form.text && (needsText || !hasFiles) && content,
    publishTime:
      hasSchedule && isTooLate(form, isNew) && t('The publish time must be in the future.', 'handover'),
    deactivateOn: hasSchedule && isNew && endError(form),
  } satisfies Partial<Record<keyof PostErrors, unknown>>
  // The keys keep the order of the findings above, whatever order the member filled the fields in.
  return Object.fromEntries(Object.entries(findings).filter(([, text]) => text))
}
