import { filledText } from '@/common/form/templateText'
import { recordOf } from '@/lib/collections/recordOf'
import { toFlag, toList, toNumber } from '@/lib/wire'
import { jsonToRecipients, toRecipientSet } from '@/shell/recipients/recipientSet'
import type { ArticleDetail } from '../../article/articleAnswer'
import type { ArticleVersionRecord, WireArticle } from '../../article/articleRecord'
import { RIGHT_KINDS } from '../../article/articleSettings'
import { newSettings, NOTIFY, RIGHT, type ArticleForm, type ArticleSettings } from './articleForm'
import { RIGHT_BASES } from './saveBody'
import { union } from './settings'

/** A proposed version goes on being written, by whoever may. */
export function versionToEdit({ article, rights }: ArticleDetail): ArticleVersionRecord {
  return ((rights.approve || rights.edit) && article.pendingVersion) || article.curentVersion
}

function choiceOf(base: unknown) {
  if (toNumber(base) === RIGHT_BASES[RIGHT.additional]) return RIGHT.additional
  return toNumber(base) === RIGHT_BASES[RIGHT.restricted] ? RIGHT.restricted : RIGHT.inherited
}

function rightsOf({ rights, zubID }: WireArticle): Pick<ArticleSettings, 'rightChoice' | 'rightLists'> {
  // An empty map says as little as none.
  const stored = rights && !Array.isArray(rights) ? rights : undefined
  const choices = recordOf(RIGHT_KINDS, (kind) => choiceOf(stored?.[kind]?.base))
  const includeExternals = recordOf(RIGHT_KINDS, (kind) =>
    stored?.includeExternals ? toFlag(stored.includeExternals[kind]) : choices[kind] !== RIGHT.inherited,
  )
  return {
    rightChoice: stored && { ...choices, includeExternals },
    rightLists: recordOf(RIGHT_KINDS, (kind) =>
      jsonToRecipients(stored?.[kind] ?? {}, { zubID: toNumber(zubID) }),
    ),
  }
}

/** A list of entries, or a set that names the members `users`. */
function reviewersOf({ reviewRecipients, zubID }: WireArticle) {
  const set =
    reviewRecipients && 'users' in reviewRecipients
      ? { ...reviewRecipients, user: reviewRecipients.users }
      : (reviewRecipients ?? {})
  return jsonToRecipients(toRecipientSet(set), { zubID: toNumber(zubID) })
}

function settingsOf(wire: WireArticle): ArticleSettings {
  const zubID = toNumber(wire.zubID)
  const notify = toList(wire.notify)
  const isChosen = notify.includes('individualSelection')
  const chosen = { user: wire.recipients, group: wire.groupRecipients }
  const recipientList = isChosen ? jsonToRecipients(chosen, { zubID }) : []
  const { rightChoice, rightLists } = rightsOf(wire)
  const reviewRecipients = reviewersOf(wire)
  const reviewStartDate = toNumber(wire.reviewStartDate) || null
  return {
    notifyCreator: notify.includes('creater'),
    notifyEditor: notify.includes('editors'),
    notifyChoice: isChosen ? NOTIFY.chosen : notify.includes('everyone') ? NOTIFY.everybody : NOTIFY.nobody,
    recipientList,
    rightChoice,
    rightLists: {
      edit: rightLists.edit,
      read: union(union(rightLists.read, rightLists.edit), recipientList),
    },
    needReviews: reviewStartDate !== null,
    reviewStartDate,
    reviewRate: wire.reviewRate ?? newSettings().reviewRate,
    reviewInterval: toNumber(wire.reviewInterval) || null,
    individualUserSelection: reviewRecipients.length > 0,
    reviewRecipients,
    notifyCreatorForReview: toFlag(wire.notifyCreatorForReview ?? true),
  }
}

/** The form's fields for a stored article, or for the hidden one of a template or a draft. */
export function applyArticle(detail: ArticleDetail, wire: WireArticle) {
  const { zubID, lang, langGroup } = detail.article
  const { title, text, tags } = versionToEdit(detail)
  return {
    ...settingsOf(wire),
    ...(title && { title }),
    ...{ zubID, lang, tags },
    langGroup: wire.type === 'TEMPLATE' ? 0 : langGroup,
    text: filledText(text),
    versionDeletionDays: toNumber(wire.versionDeletionDays) || null,
  } satisfies Partial<ArticleForm>
}
