/*
 * Flattens the state of a post form into the body that the server gets. The entry of the kind in
 * `postFormKinds` decides which recipients count and whether there is a schedule; ideas and
 * handovers add a field of their own. A schedule or extra field that does not apply is missing
 * from the body, because spreading `false` adds no key.
 */
import { getDateTimeText } from '@/core/dates/dateTexts'
import { zubs } from '@/core/zubs/zubs'
import { isDeletedGroup } from '@/shell/groups/groups'
import { isGroupRecord } from '@/common/pickers/recipients/recipientRef'
import type { PostKind } from '../../post/postKinds'
import { VISIBILITY } from '../../post/postRecord'
import { postFormKinds } from '../formKinds'
import { publicationTimeOf, type PostForm } from './postForm'

function recipientsIn(kind: PostKind, form: PostForm) {
  const { canReachEveryone, hasMembers } = postFormKinds[kind]
  // Whoever was picked before the post was opened to everyone stays in the form, but is not sent.
  const chosen = canReachEveryone && form.public === VISIBILITY.everyone ? [] : form.recipientList
  const groups = chosen.filter(isGroupRecord)
  // Groups and members go out in separate lists. Where the kind takes no members, a group 3 and a
  // member 7 give `groupRecipients: [3]` and `recipients: []`.
  return {
    recipients: hasMembers ? chosen.filter((one) => !isGroupRecord(one)).map(({ ID }) => ID) : [],
    groupRecipients: groups.filter((group) => !isDeletedGroup(group)).map(({ ID }) => ID),
  }
}

function publicationIn(form: PostForm) {
  const { publishTime } = form
  return { publishTime, ...(publishTime === 'datetime' && { publishDate: `@${publicationTimeOf(form)}` }) }
}

function validityIn(kind: PostKind, form: PostForm) {
  const { deactivate, deactivateOn, deactivateActivity, deactivateTime } = form
  // Both parts become one number of days: 1 day and 12 hours give 1 + 12 / 24 = 1.5.
  const { days, hours } = deactivateTime
  return {
    deactivate,
    // A news post names its end in the member's own date format.
    ...(deactivate === 'datetime' && {
      deactivateDate: kind === 'news' ? getDateTimeText(deactivateOn) : `@${deactivateOn ?? ''}`,
    }),
    ...(deactivate === 'activity' && { deactivateActivity }),
    ...(deactivate === 'time' && { deactivateTime: days + hours / 24 }),
  }
}

/** The form as the server takes it, for a save and for a draft. */
export function saveBodyOf(kind: PostKind, form: PostForm) {
  const { title, text, zubID, recipientEdit, tags, categoryID, additionalReaders } = form
  return {
    public: form.public,
    title,
    text,
    zubID,
    recipientEdit,
    tags: tags.filter(Boolean).join(','),
    ...recipientsIn(kind, form),
    ...(postFormKinds[kind].hasSchedule && { ...publicationIn(form), ...validityIn(kind, form) }),
    ...(kind === 'idea' && { chosenCategoryName: zubs.getIdeaCategory(zubID, categoryID ?? 0)?.name }),
    ...(kind === 'handover' && { groupsAllowed: additionalReaders.map(({ ID }) => ID) }),
  }
}
