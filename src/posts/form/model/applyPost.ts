import type { FieldsOf } from '@/common/form/item/formRecord'
import { hasText } from '@/common/editor/content'
import { isPlanned } from '@/common/item/isPlanned'
import { isGroupRecord, type Recipient } from '@/common/pickers/recipients/recipientRef'
import type { TemplateRecord } from '@/common/templates/templateRecord'
import { userService } from '@/core/members/userService'
import type { GroupRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { toFlag, toNumber } from '@/lib/wire'
import { isGroup } from '@/shell/recipients/recipientEntry'
import {
  jsonToRecipients,
  storedMember,
  storedRecipients,
  toRecipientSet,
} from '@/shell/recipients/recipientSet'
import { postFormKinds } from '../formKinds'
import { VISIBILITY, type PostRecord } from '../../post/postRecord'
import { validityOf, type Validity } from './deactivation'
import type { PostForm } from './postForm'

interface Circumstances {
  /** A save makes a new post: the item is the hidden one of a template or a draft. */
  isNew: boolean
  /** That template or draft. */
  record?: Pick<TemplateRecord, 'isDraft' | 'options' | 'transfer'>
}

const isTemplate = ({ type }: PostRecord) => type === 'TEMPLATE'

/** A template has to suit the zub that it is used in. An edit and a draft go on as they were. */
const isFromTemplate = ({ record }: Circumstances) => record !== undefined && !record.isDraft

function readGroups(group: readonly number[], { zubID }: PostRecord, circumstances: Circumstances) {
  const read = isFromTemplate(circumstances) ? jsonToRecipients : storedRecipients
  return read({ group }, { zubID }).filter(isGroupRecord)
}

function readersOf(post: PostRecord, circumstances: Circumstances): GroupRecord[] {
  const groups = post.additionalReaders.filter(({ recipientType }) => isGroup(recipientType))
  return readGroups(toRecipientSet(groups).group, post, circumstances)
}

async function recipientsOf(post: PostRecord, circumstances: Circumstances): Promise<Recipient[]> {
  const { user = [], group = [] } = post.recipients ?? {}
  const groups = readGroups(group, post, circumstances)
  if (!postFormKinds[post.itemType].hasMembers) return groups
  const missing = isFromTemplate(circumstances) ? () => undefined : storedMember
  const members = await Promise.all(user.map((ID) => userService.getUser(ID).catch(() => missing(ID))))
  return [...groups, ...members.flatMap((member) => member ?? [])]
}

/** Decided by the recipients that the server names. If some of them no longer exist, the post is still not public. */
function visibilityOf(post: PostRecord): number {
  const reachesEveryone = postFormKinds[post.itemType].canReachEveryone && post.recipients?.all
  return reachesEveryone && !isTemplate(post) ? VISIBILITY.everyone : post.readPublic
}

type Publication = Pick<PostForm, 'publishTime' | 'createTime' | 'newCreateTime'>

function publicationOf(post: PostRecord, { isNew, record }: Circumstances): Partial<Publication> {
  const { createTime } = post
  const isStored = !isNew || (isPlanned(post) && record?.isDraft)
  const said = record?.isDraft ? record.options : {}
  // If that has passed since, the member has to choose anew.
  const newCreateTime = toNumber(said.newCreateTime) || null
  if (newCreateTime) return { publishTime: 'datetime', createTime, newCreateTime }
  if (!isStored) return { publishTime: said.publishTime === 'datetime' ? 'datetime' : 'now' }
  return { publishTime: isPlanned(post) ? 'datetime' : 'publication', createTime, newCreateTime }
}

/** What a template may leave to the member, what only a draft knows, and what the form proposes by the clock. */
type Conditional = 'title' | 'silent' | 'usualCreateTime' | keyof Publication | keyof Validity

/** The form's fields for a stored post, or for the hidden item of a template or a draft. */
export async function applyPost(post: PostRecord, circumstances: Circumstances): Promise<Partial<PostForm>> {
  const { title, text, tags, recipientEdit, zubID, categoryID } = post
  const recipientList = await recipientsOf(post, circumstances)
  const content: FieldsOf<PostForm, Conditional> = {
    zubID,
    public: visibilityOf(post),
    text: hasText(text) ? text : '',
    recipientList,
    tags,
    recipientEdit,
    additionalReaders: readersOf(post, circumstances),
    categoryID: zubs.getIdeaCategory(zubID, categoryID) ? categoryID : null,
  }
  return {
    ...content,
    ...(title && { title }),
    ...(circumstances.record?.isDraft && { silent: toFlag(circumstances.record.options.silent) }),
    ...publicationOf(post, circumstances),
    ...validityOf(post.itemType, post, circumstances.record),
  }
}
