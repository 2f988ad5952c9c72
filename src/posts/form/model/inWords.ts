/*
 * Turns a post form into pairs of a translated label and a value, with the wording of the
 * visibility depending on the kind of post. `postInWords` takes the kind first, and the function
 * it returns can then be applied to any form of that kind.
 */
import type { FormWords } from '@/common/form/formWords'
import { getDateTimeText } from '@/core/dates/dateTexts'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import type { PostKind } from '../../post/postKinds'
import { VISIBILITY } from '../../post/postRecord'
import { validityText } from '../fields/validityText'
import { postFormKinds } from '../formKinds'
import { publicationTimeOf, type PostForm } from './postForm'

/**
 * A handover cannot reach everyone, so `VISIBILITY.everyone` falls through to the comparison
 * there. An unset visibility reads as not public.
 */
function visibilityText(kind: PostKind, { public: visibility }: PostForm): string {
  const { canReachEveryone, texts } = postFormKinds[kind]
  if (canReachEveryone && visibility === VISIBILITY.everyone) return t('All members are recipients', 'tasks')
  return visibility >= VISIBILITY.public ? texts().public : texts().private
}

export const publicationText = (form: PostForm): string =>
  form.publishTime === 'datetime' ? getDateTimeText(publicationTimeOf(form)) : t('Publish now', 'news')

export const postInWords =
  (kind: PostKind) =>
  (form: PostForm): FormWords => [
    [t('Title', 'news'), form.title],
    [t('Text', 'news'), form.text],
    [t('Category', 'ideas'), zubs.getIdeaCategory(form.zubID, form.categoryID ?? 0)?.name],
    [t('Visibility', 'tasks'), visibilityText(kind, form)],
    [t('Publication time', 'news'), publicationText(form)],
    [t('Limit validity', 'news'), validityText(form) ?? t('never', 'news')],
  ]
