import { union, without } from '@/common/pickers/recipients/recipientLists'
import { isGroupRecord, type Recipient } from '@/common/pickers/recipients/recipientRef'
import { t } from '@/i18n/lang'
import { toStamp } from '@/lib/dates/stamps'
import { RIGHT_KINDS, type RightKind } from '../../article/articleSettings'
import { newSettings, NOTIFY, RIGHT, type ArticleSettings } from './articleForm'

type Changes = Partial<ArticleSettings>
type People = Recipient[]

/** Whoever is told of the article has to be able to read it. */
export function setRecipientList({ recipientList, rightLists }: ArticleSettings, chosen: People): Changes {
  const added = without(chosen, recipientList)
  return { recipientList: chosen, rightLists: { ...rightLists, read: union(rightLists.read, added) } }
}

/** Nobody edits an article, or is told of it, without being able to read it. */
export function setRightList(settings: ArticleSettings, kind: RightKind, chosen: People): Changes {
  const { recipientList, rightLists } = settings
  if (kind === 'edit') {
    const added = without(chosen, rightLists.edit)
    return { rightLists: { edit: chosen, read: union(rightLists.read, added) } }
  }
  const gone = without(rightLists.read, chosen)
  return {
    rightLists: { read: chosen, edit: without(rightLists.edit, gone) },
    recipientList: without(recipientList, gone),
  }
}

/** Whoever reviews the article has to be able to mend it. */
export function setReviewRecipients(settings: ArticleSettings, chosen: People): Changes {
  const added = without(chosen, settings.reviewRecipients)
  const editors = union(settings.rightLists.edit, added)
  return { reviewRecipients: chosen, ...setRightList(settings, 'edit', editors) }
}

/** An article that not everybody may read cannot be told to everybody. */
export function setRightChoice(settings: ArticleSettings, kind: RightKind, choice: 0 | 1 | 2): Changes {
  const { rightChoice = newSettings().rightChoice, notifyChoice } = settings
  const isLimited = kind === 'read' && choice !== RIGHT.inherited && notifyChoice !== NOTIFY.nobody
  return {
    rightChoice: rightChoice && { ...rightChoice, [kind]: choice },
    ...(isLimited && { notifyChoice: NOTIFY.chosen }),
  }
}

export const isAnybodyNotified = ({ notifyChoice, notifyCreator, notifyEditor }: ArticleSettings): boolean =>
  notifyChoice !== NOTIFY.nobody || notifyCreator || notifyEditor

export function toggleFutureNotifications(settings: ArticleSettings): Changes {
  const isOn = !isAnybodyNotified(settings)
  const none = { notifyChoice: NOTIFY.nobody, notifyCreator: isOn, notifyEditor: isOn }
  return isOn ? none : { ...none, recipientList: [] }
}

export function toggleArticleReview({ needReviews, reviewRate }: ArticleSettings): Changes {
  if (needReviews) {
    return {
      needReviews: false,
      reviewInterval: null,
      notifyCreatorForReview: false,
      individualUserSelection: false,
    }
  }
  return {
    needReviews: true,
    reviewStartDate: toStamp(new Date()),
    notifyCreatorForReview: true,
    individualUserSelection: true,
    reviewRate: reviewRate || 'Monthly',
  }
}

/** Only single members have this right, so nobody is left with it once they have gone. */
export const onlyUsersSelected = ({ rightChoice, rightLists }: ArticleSettings): boolean =>
  RIGHT_KINDS.some((kind) => {
    const isListed = rightChoice !== undefined && rightChoice[kind] !== RIGHT.inherited
    return isListed && rightLists[kind].length > 0 && !rightLists[kind].some(isGroupRecord)
  })

/** Who is told besides those who always are, in a few words. */
export function recipientText(settings: ArticleSettings): string {
  const { notifyChoice, notifyCreator, notifyEditor, recipientList } = settings
  if (notifyChoice === NOTIFY.everybody) return t('Everybody', 'handbook')
  if (notifyChoice === NOTIFY.nobody) return t('Noone', 'handbook')

  const count = recipientList.length
  const and = ` ${t('and', 'handbook')} `
  const editors = notifyCreator ? t('editors', 'handbook') : t('Editors', 'handbook')
  const named = [notifyCreator && t('Creator', 'handbook'), notifyEditor && editors].filter(Boolean)
  const names = named.join(count ? ', ' : and)
  return [names, count && `(${count})`].filter(Boolean).join(and) || t('Noone', 'handbook')
}
