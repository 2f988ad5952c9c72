/*
 * Turns the form into the body that the server takes. Three helpers work out the parts for
 * notifications, rights and reviews, and `saveBodyOf` spreads them into one flat object. What a
 * part leaves out is not sent at all, which is different from sending null or an empty list.
 */
import { isGroupRecord, type Recipient } from '@/common/pickers/recipients/recipientRef'
import { recordOf } from '@/lib/collections/recordOf'
import { isDeletedGroup } from '@/shell/groups/groups'
import { RIGHT_KINDS } from '../../article/articleSettings'
import { NOTIFY, RIGHT, type ArticleForm } from './articleForm'

/** The server's words for `RIGHT`. */
export const RIGHT_BASES = [5, 3, 2] as const

/**
 * Members and groups are split because their IDs may be the same. Deleted groups are dropped here,
 * so they vanish from every list that is saved.
 */
const idsIn = (people: readonly Recipient[]) => ({
  users: people.filter((one) => !isGroupRecord(one)).map(({ ID }) => ID),
  groups: people
    .filter(isGroupRecord)
    .filter((group) => !isDeletedGroup(group))
    .map(({ ID }) => ID),
})

function notificationsIn({ notifyCreator, notifyEditor, notifyChoice, recipientList }: ArticleForm) {
  // A list left over from an earlier individual selection is not sent under another choice.
  const { users, groups } = idsIn(notifyChoice === NOTIFY.chosen ? recipientList : [])
  const notify = [
    notifyCreator && 'creater',
    notifyEditor && 'editors',
    notifyChoice === NOTIFY.everybody && 'everyone',
    notifyChoice === NOTIFY.chosen && 'individualSelection',
  ]
  // A length of 0 spreads to nothing, so an empty list leaves its key out.
  return {
    notify: notify.filter(Boolean),
    notifyChoice: null,
    ...(users.length && { recipients: users }),
    ...(groups.length && { groupRecipients: groups }),
  }
}

function rightsIn({ rightChoice, rightLists }: ArticleForm) {
  if (!rightChoice) return {}
  // Only kinds with a right of their own send people. With reading additional and editing
  // inherited, `base` is 3 and 5, and the lists have just the key `read`.
  const listed = RIGHT_KINDS.filter((kind) => rightChoice[kind] !== RIGHT.inherited)
  return {
    base: recordOf(RIGHT_KINDS, (kind) => RIGHT_BASES[rightChoice[kind]]),
    userRights: recordOf(listed, (kind) => idsIn(rightLists[kind]).users),
    groupRights: recordOf(listed, (kind) => idsIn(rightLists[kind]).groups),
    includeExternalUsers: rightChoice.includeExternals,
  }
}

function reviewsIn(form: ArticleForm) {
  const { reviewInterval, reviewRate, reviewStartDate, notifyCreatorForReview } = form
  // Without reviews the interval alone is sent, which `toggleArticleReview` has set to null on
  // switching them off.
  if (!form.needReviews) return { reviewInterval }
  const reviewRecipients = idsIn(form.individualUserSelection ? form.reviewRecipients : [])
  return { reviewInterval, reviewRate, reviewStartDate, notifyCreatorForReview, reviewRecipients }
}

/** The form as the server takes it, for a save and for a draft. */
export function saveBodyOf(form: ArticleForm) {
  const { title, text, tags, category, zubID, lang, langGroup, comments, versionDeletionDays } = form
  // No category, language or language group is left out rather than sent as null, "" or 0, whereas
  // blank comments are sent as null.
  return {
    title,
    text,
    zubID,
    versionDeletionDays,
    tags: tags.filter(Boolean).join(','),
    comments: comments.trim() || null,
    ...(category && { category }),
    ...(lang && { lang }),
    ...(langGroup && { langGroup }),
    ...notificationsIn(form),
    ...rightsIn(form),
    ...reviewsIn(form),
  }
}
