import { filledText } from '@/common/form/templateText'
import { isGroupRecord, type Recipient } from '@/common/pickers/recipients/recipientRef'
import type { TemplateRecord } from '@/common/templates/templateRecord'
import { userService } from '@/core/members/userService'
import type { GroupRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { isGroup } from '@/shell/recipients/recipientEntry'
import { jsonToRecipients, toRecipientSet } from '@/shell/recipients/recipientSet'
import { postFormKinds } from '../formKinds'
import { VISIBILITY, type PostRecord } from '../../post/postRecord'
import { validityOf } from './deactivation'
import type { PostForm } from './postForm'

interface Circumstances {
  /** Fills a new post: the item is the hidden one of a template or a draft. */
  isNew: boolean
  /** That template or draft. */
  record?: Pick<TemplateRecord, 'isDraft' | 'options' | 'transfer'>
}

const isTemplate = ({ type }: PostRecord) => type === 'TEMPLATE'

function groupsOf({ zubID, additionalReaders }: PostRecord): GroupRecord[] {
  const { group } = toRecipientSet(additionalReaders.filter(({ recipientType }) => isGroup(recipientType)))
  return jsonToRecipients({ group }, { zubID }).filter(isGroupRecord)
}

/** A member who no longer exists is left out. One who only cannot be asked for now must not get lost by an edit. */
const findMember = (ID: number) =>
  userService.getUser(ID).catch((failure: unknown) => {
    if (failure instanceof Error && failure.cause) throw failure
  })

async function recipientsOf({ itemType, zubID, recipients }: PostRecord): Promise<Recipient[]> {
  const groups = jsonToRecipients({ group: recipients?.group }, { zubID })
  if (!postFormKinds[itemType].hasMembers) return groups
  const members = await Promise.all((recipients?.user ?? []).map(findMember))
  return [...groups, ...members.flatMap((member) => member ?? [])]
}

/** Decided by the recipients that the server names. If some of them no longer exist, the post is still not public. */
function visibilityOf(post: PostRecord): number {
  const reachesEveryone = postFormKinds[post.itemType].canReachEveryone && post.recipients?.all
  return reachesEveryone && !isTemplate(post) ? VISIBILITY.everyone : post.readPublic
}

function publicationOf({ createTime }: PostRecord, { isNew, record }: Circumstances): Partial<PostForm> {
  const isPlanned = createTime * 1000 > Date.now()
  const isStored = isPlanned ? !isNew || record?.isDraft : !isNew && !record
  if (!isStored) return { publishTime: 'now', createTime: null, newCreateTime: null }
  return { publishTime: isPlanned ? 'datetime' : 'publication', createTime, newCreateTime: null }
}

/** The form's fields for a stored post, or for the hidden item of a template or a draft. */
export async function applyPost(post: PostRecord, circumstances: Circumstances): Promise<Partial<PostForm>> {
  const { title, text, tags, recipientEdit, zubID, categoryID } = post
  const recipientList = await recipientsOf(post)
  return {
    zubID,
    public: visibilityOf(post),
    ...(title && { title }),
    text: filledText(text),
    recipientList,
    tags,
    recipientEdit,
    additionalReaders: groupsOf(post),
    categoryName: zubs.getIdeaCategory(zubID, categoryID)?.name ?? null,
    ...publicationOf(post, circumstances),
    ...validityOf(post.itemType, post, circumstances.record),
  }
}
