/*
 * Turns a stored article into fields of the form, the way back from `saveBodyOf`. Title, text and
 * tags come from the version that `versionToEdit` picks out of `detail`, while the settings come
 * from `wire`, which may be the hidden article of a template or draft. People are read through one
 * function chosen in `applyArticle` and handed down to the helpers. Category, comments and
 * `newVersion` are not set here, so the caller's values for them stay.
 */
import type { FieldsOf } from '@/common/form/item/formRecord'
import { hasText } from '@/common/editor/content'
import { union } from '@/common/pickers/recipients/recipientLists'
import type { TemplateRecord } from '@/common/templates/templateRecord'
import { recordOf } from '@/lib/collections/recordOf'
import { isRecord, toFlag, toList, toNumber } from '@/lib/wire'
import type { RecipientEntry } from '@/shell/recipients/recipientEntry'
import {
  jsonToRecipients,
  storedRecipients,
  toRecipientSet,
  type WireRecipientSet,
} from '@/shell/recipients/recipientSet'
import type { ArticleDetail } from '../../article/articleAnswer'
import type { ArticleVersionRecord, WireArticle } from '../../article/articleRecord'
import { RIGHT_KINDS, type WireReviewer, type WireReviewers } from '../../article/articleSettings'
import { newSettings, NOTIFY, RIGHT, type ArticleForm, type ArticleSettings } from './articleForm'
import { RIGHT_BASES } from './saveBody'

/** A proposed version goes on being written, by whoever may. */
export function versionToEdit({ article, rights }: ArticleDetail): ArticleVersionRecord {
  // Without one of these rights the member gets the version in force, even if a newer one is
  // pending.
  const mayRevise = rights.approve || rights.administrate || rights.edit
  return (mayRevise && article.pendingVersion) || article.curentVersion
}

/**
 * Base 3 means additional and 2 restricted; 5, a missing base or anything else falls back to
 * inherited.
 */
function choiceOf(base: unknown) {
  if (toNumber(base) === RIGHT_BASES[RIGHT.additional]) return RIGHT.additional
  return toNumber(base) === RIGHT_BASES[RIGHT.restricted] ? RIGHT.restricted : RIGHT.inherited
}

/**
 * Reads people with the zub already settled, so the helpers need not know whether a template or an
 * article is being read.
 */
type ReadPeople = (set: WireRecipientSet) => ReturnType<typeof storedRecipients>

function rightsOf(
  { rights }: WireArticle,
  readPeople: ReadPeople,
): Pick<ArticleSettings, 'rightChoice' | 'rightLists'> {
  // An empty map says as little as none.
  const stored = rights && !Array.isArray(rights) ? rights : undefined
  // Each kind is judged by itself: a base of "2" for reading and none for editing gives restricted
  // and inherited.
  const choices = recordOf(RIGHT_KINDS, (kind) => choiceOf(stored?.[kind]?.base))
  // Where no flags for externals are stored, they are included for just those kinds that have a
  // right of their own.
  const includeExternals = recordOf(RIGHT_KINDS, (kind) =>
    stored?.includeExternals ? toFlag(stored.includeExternals[kind]) : choices[kind] !== RIGHT.inherited,
  )
  // Without stored rights `rightChoice` stays undefined, which makes `rightsIn` send no rights at
  // all; the lists are then read from empty sets.
  return {
    rightChoice: stored && { ...choices, includeExternals },
    rightLists: recordOf(RIGHT_KINDS, (kind) => readPeople(stored?.[kind] ?? {})),
  }
}

/**
 * One known name is enough to make it a set; anything else is read as a list.
 */
const isSet = (stored: WireArticle['reviewRecipients']): stored is WireReviewers =>
  isRecord(stored) && ['users', 'user', 'groups', 'group'].some((name) => name in stored)

/**
 * An entry that has a `recipientID` is taken as it is. Otherwise it is a whole record, and only
 * `gender` or `isDummy` tells a member from a group, whose IDs may be the same.
 */
function entryOf(reviewer: WireReviewer): RecipientEntry {
  if ('recipientID' in reviewer) return reviewer
  const isMember = 'gender' in reviewer || 'isDummy' in reviewer
  return { recipientType: isMember ? 'user' : 'group', recipientID: reviewer.ID }
}

/** A list of the members and groups, or a set that names the members `users`. */
function reviewerSetOf({ reviewRecipients: stored }: WireArticle): WireRecipientSet {
  if (isSet(stored)) return { user: stored.users ?? stored.user, groups: stored.groups ?? stored.group }
  return toRecipientSet(toList(stored).map(entryOf))
}

function settingsOf(wire: WireArticle, readPeople: ReadPeople): FieldsOf<ArticleSettings> {
  const notify = toList(wire.notify)
  const isChosen = notify.includes('individualSelection')
  const chosen = { user: wire.recipients, group: wire.groupRecipients }
  // Recipients stored beside another choice are ignored; otherwise they would get into the reading
  // list below as well.
  const recipientList = isChosen ? readPeople(chosen) : []
  const { rightChoice, rightLists } = rightsOf(wire, readPeople)
  const reviewRecipients = readPeople(reviewerSetOf(wire))
  // A start date of 0 becomes null, and null is what switches reviews off in the form.
  const reviewStartDate = toNumber(wire.reviewStartDate) || null
  // An individual selection wins if `everyone` is stored too. The reading list takes in editors
  // and recipients, the rule that the setters of the settings keep up later: readers A, editors B
  // and recipients C give the readers A, B and C.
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

/** What a template may leave to the member, what needs its tree, and what is said anew for each edit. */
type Conditional = 'title' | 'category' | 'comments' | 'newVersion'

/** The form's fields for a stored article, or for the hidden one of the template or the draft in `source`. */
export function applyArticle(
  detail: ArticleDetail,
  wire: WireArticle,
  source?: Pick<TemplateRecord, 'isDraft'>,
) {
  const { zubID, lang, langGroup } = detail.article
  // A template may come from another zub, whose members mean nothing in this one.
  const read = source && !source.isDraft ? jsonToRecipients : storedRecipients
  const { title, text, tags } = versionToEdit(detail)
  // An empty title is left out, so that it doesn't overwrite the one already in the form. A
  // template's `langGroup` becomes 0, as an article made from it is no translation of the
  // template; a draft keeps its group. Markup without content becomes "", which `validateArticle`
  // then finds missing.
  return {
    ...settingsOf(wire, (set) => read(set, { zubID })),
    ...(title && { title }),
    zubID,
    lang,
    tags,
    langGroup: wire.type === 'TEMPLATE' && !source?.isDraft ? 0 : langGroup,
    text: hasText(text) ? text : '',
    versionDeletionDays: toNumber(wire.versionDeletionDays) || null,
  } satisfies Partial<ArticleForm> & FieldsOf<ArticleForm, Conditional>
}
