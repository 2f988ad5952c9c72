import type { WireCommentPool } from '@/common/comments/commentRecord'
import type { MessengerInformation } from '@/common/comments/messenger'
import { knownEntries } from '@/common/sending/knownEntries'
import type { RoleEntries } from '@/common/ignoring/ignoreFeature'
import { likesOf } from '@/common/pickers/people/peopleFacts'
import { toPoll, type PollRecord, type WirePoll } from '@/common/polls/pollRecord'
import {
  toFlag,
  toList,
  toNumber,
  type WireFields,
  type WireFlag,
  type WireList,
  type WireNumber,
} from '@/lib/wire'
import type { RecipientEntry } from '@/shell/recipients/recipientEntry'
import { toRecipientSet, type RecipientSet, type WireRecipientSet } from '@/shell/recipients/recipientSet'
import type { WireChecklist, WireResponse } from '@/tasks/checklist/wire'
import type { ApiActionRecord, WireApiAction } from '../handover/apiAction'
import type { PostKind } from './postKinds'
import { toRoles, type PostRole, type WireRole } from './postRoles'

/** Who may read a post, as forms edit it. */
export const VISIBILITY = { unset: -1, restricted: 0, public: 1, everyone: 2 } as const

/** When a post ends by itself: at a time, after days without activity, after a period, or never. */
export type Deactivation = 'datetime' | 'activity' | 'time' | ''

interface IdeaStatus {
  /** Of the last change. */
  createTime: number
  /** The text that came with it, as markup. */
  reason: string
}

/** A run that an outside partner's action has started. */
interface ActionResult {
  job: { ID: number; status: string }
}

type HandoverChecklist = WireChecklist & { responses?: WireList<WireResponse> }

/** One news post, idea or handover. Times are Unix seconds. */
export interface PostRecord {
  ID: number
  itemType: PostKind
  zubID: number
  title: string
  /** Markup. */
  text: string
  tags: string[]
  /** When it is published, which may lie ahead. */
  createTime: number
  createrID: number
  /** The member has yet to read it. */
  new: boolean
  hasArchived: boolean
  /** One of `VISIBILITY`. */
  readPublic: number
  /** Missing where the answer does not tell them. For nobody in particular, `all` is set. */
  recipients?: Required<RecipientSet>
  recipientEdit: boolean
  /** "TEMPLATE" for the hidden item of a template or draft, "BOT" for a talk with a guest, "API" for a partner's. */
  type: string
  templateID: number | null
  attachementPoolID: number
  commentPool?: WireCommentPool | null
  commentCount: number
  previousReadTime: number
  poll?: PollRecord
  deactivate: Deactivation
  deactivateOn: number
  deactivateActivity: number
  /** Days, with the hours as a fraction. */
  deactivateTime: number

  /** The members who like it, and the entries that say so. */
  likers: number[]
  likedRecipients: PostRole[]
  /** What each member is to the post, and when they have read it. */
  roles: PostRole[]
  /** What `ignoreFeature` reads. */
  ignoreEntities: RoleEntries

  /** Of an idea. */
  categoryID: number
  currentStatus: string
  status?: IdeaStatus

  /** Of a handover: groups that may read it without being recipients. */
  additionalReaders: RecipientEntry[]
  checklist?: HandoverChecklist
  messengerInformation?: MessengerInformation | null
  /** The partner who has written it. */
  apiType: string
  actions: ApiActionRecord[]
  actionResults: ActionResult[]
}

type Numbers =
  | 'createTime'
  | 'createrID'
  | 'readPublic'
  | 'templateID'
  | 'attachementPoolID'
  | 'previousReadTime'
  | 'deactivateOn'
  | 'deactivateActivity'
  | 'deactivateTime'
  | 'categoryID'
type Texts = 'title' | 'text' | 'tags' | 'type' | 'deactivate' | 'currentStatus' | 'apiType'

/** A post as the server sends it. */
export interface WirePost
  extends
    WireFields<Numbers, WireNumber>,
    WireFields<Texts, string>,
    Partial<Record<'new' | 'hasArchived' | 'recipientEdit', WireFlag>> {
  ID: WireNumber
  zubID: WireNumber
  itemType?: string
  recipients?: WireRecipientSet | RecipientEntry[] | null
  commentPool?: WireCommentPool | null
  poll?: WirePoll | [] | null
  likedRecipients?: WireList<WireRole>
  roles?: WireList<WireRole>
  ignoreEntities?: RoleEntries | null
  status?: WireFields<'createTime', WireNumber> & WireFields<'reason', string>
  additionalReaders?: RecipientEntry[] | null
  checklist?: HandoverChecklist | [] | null
  messengerInformation?: MessengerInformation | null
  actions?: WireList<WireApiAction>
  actionResults?: { job?: { ID: WireNumber; status?: string | null } | null }[] | null
}

const DEACTIVATIONS: readonly Deactivation[] = ['datetime', 'activity', 'time']

function countComments(pool: WirePost['commentPool']): number {
  const counts = toList(pool?.threads).map(({ commentCount, comments }) =>
    toNumber(commentCount ?? toList(comments).length),
  )
  return counts.reduce((sum, count) => sum + count, 0)
}

/** A post for nobody in particular is for everybody, whichever form the server gives that. */
function readRecipients(wire: NonNullable<WirePost['recipients']>): Required<RecipientSet> {
  const set = toRecipientSet(wire)
  return { ...set, all: set.all || set.user.length + set.group.length === 0 }
}

export function toPost(itemType: PostKind, wire: WirePost): PostRecord {
  const likedRecipients = toRoles(wire.likedRecipients)
  const roles = toRoles(wire.roles)
  knownEntries.note(itemType, toNumber(wire.ID))
  return {
    ID: toNumber(wire.ID),
    itemType,
    zubID: toNumber(wire.zubID),
    title: wire.title ?? '',
    text: wire.text ?? '',
    tags: (wire.tags ?? '').split(',').filter(Boolean),
    createTime: toNumber(wire.createTime),
    createrID: toNumber(wire.createrID),
    new: toFlag(wire.new),
    hasArchived: toFlag(wire.hasArchived),
    readPublic: toNumber(wire.readPublic),
    recipients: wire.recipients ? readRecipients(wire.recipients) : undefined,
    recipientEdit: toFlag(wire.recipientEdit),
    type: wire.type ?? '',
    templateID: toNumber(wire.templateID) || null,
    attachementPoolID: toNumber(wire.attachementPoolID),
    commentPool: wire.commentPool,
    commentCount: countComments(wire.commentPool),
    previousReadTime: toNumber(wire.previousReadTime),
    poll: wire.poll && 'ID' in wire.poll ? toPoll(wire.poll) : undefined,
    deactivate: DEACTIVATIONS.find((one) => one === wire.deactivate) ?? '',
    deactivateOn: toNumber(wire.deactivateOn),
    deactivateActivity: toNumber(wire.deactivateActivity),
    deactivateTime: toNumber(wire.deactivateTime),

    likers: [...likesOf({ likedRecipients }).keys()],
    likedRecipients,
    roles,
    ignoreEntities: wire.ignoreEntities ?? roles,

    categoryID: toNumber(wire.categoryID),
    currentStatus: wire.currentStatus ?? '',
    status: wire.status
      ? { createTime: toNumber(wire.status.createTime), reason: wire.status.reason ?? '' }
      : undefined,

    additionalReaders: toList(wire.additionalReaders),
    checklist: Array.isArray(wire.checklist) ? undefined : (wire.checklist ?? undefined),
    messengerInformation: wire.messengerInformation,
    apiType: wire.apiType ?? '',
    actions: toList(wire.actions).map((action) => ({ ...action, fields: toList(action.fields) })),
    actionResults: toList(wire.actionResults).flatMap(({ job }) =>
      job ? { job: { ID: toNumber(job.ID), status: job.status ?? '' } } : [],
    ),
  }
}
