import {
  isDocument,
  isExternalLink,
  isMedia,
  type AttachmentRecord,
} from '@/common/attachments/attachmentRecord'
import type { WireCommentPool } from '@/common/comments/commentRecord'
import { knownEntries } from '@/common/sending/knownEntries'
import { ignoreFeature, type IgnoreState, type RoleEntries } from '@/common/ignoring/ignoreFeature'
import { toReactionPool, type ReactionPool, type WireReactionPool } from '@/common/reactions/reactionRecord'
import {
  toFlag,
  toList,
  toNumber,
  type WireFields,
  type WireFlag,
  type WireList,
  type WireNumber,
} from '@/lib/wire'
import { linksIn, withBoldHashtags, type MomentLinks } from './momentText'

type MomentRight = 'comment' | 'ignore' | 'delete' | 'close' | 'edit'

/** A moment as the server sends it. */
export interface WireMoment extends WireFields<
  'createTime' | 'createrID' | 'attachementPoolID' | 'commentCount' | 'previousReadTime',
  WireNumber
> {
  ID: WireNumber
  zubID: WireNumber
  text?: string | null
  attachements?: WireList<AttachmentRecord>
  commentPool?: WireCommentPool | null
  commentsClosed?: WireFlag
  roles?: RoleEntries | null
  currentUserRights?: Partial<Record<MomentRight, WireFlag>> | never[] | null
  subjectReactionPool?: WireReactionPool | null
}

/** A short post in the feed. */
export interface MomentRecord extends MomentLinks {
  ID: number
  itemType: 'moment'
  zubID: number
  /** Markup, as it is stored. */
  text: string
  /** The same with its hashtags in bold. */
  displayText: string
  createrID: number
  /** Unix seconds; 0 when the server does not tell. */
  createTime: number
  attachements: AttachmentRecord[]
  /** The pictures and videos among them, the other files, and the previews of web pages. */
  media: AttachmentRecord[]
  documents: AttachmentRecord[]
  linkPreviews: AttachmentRecord[]
  attachementPoolID: number
  commentPool?: WireCommentPool | null
  commentsClosed: boolean
  commentCount: number
  previousReadTime: number
  /** Whether the member hears of what happens to it. */
  ignoring: IgnoreState
  isObserver: boolean
  currentUserRights: Partial<Record<MomentRight, boolean>>
  subjectReactionPool: ReactionPool
}

const OBSERVING = ['observer', 'commenter', 'creater']

/** What its author has written and attached, with all that follows from it. */
export const contentOf = (text: string, attachements: AttachmentRecord[]) => ({
  text,
  displayText: withBoldHashtags(text),
  ...linksIn(text),
  attachements,
  media: attachements.filter(isMedia),
  documents: attachements.filter(isDocument),
  linkPreviews: attachements.filter(isExternalLink),
})

export function toMoment(wire: WireMoment): MomentRecord {
  knownEntries.note('moment', toNumber(wire.ID))
  const ignoring = ignoreFeature.init(wire.roles ?? [])
  const rights = Object.entries(wire.currentUserRights ?? {})
  return {
    ID: toNumber(wire.ID),
    itemType: 'moment',
    zubID: toNumber(wire.zubID),
    ...contentOf(wire.text ?? '', toList(wire.attachements)),
    createrID: toNumber(wire.createrID),
    createTime: toNumber(wire.createTime),
    attachementPoolID: toNumber(wire.attachementPoolID),
    ...threadOf(wire),
    previousReadTime: toNumber(wire.previousReadTime),
    ignoring,
    isObserver: OBSERVING.some((role) => ignoring.ownRole?.roles.includes(role)),
    currentUserRights: Object.fromEntries(rights.map(([right, value]) => [right, toFlag(value)])),
    subjectReactionPool: toReactionPool(wire.subjectReactionPool ?? {}),
  }
}

/** What the answer to a comment's write tells of the moment, and changes of it. */
export function threadOf({
  commentPool,
  commentsClosed,
  commentCount,
}: Pick<WireMoment, 'commentPool' | 'commentsClosed' | 'commentCount'>) {
  return { commentPool, commentsClosed: toFlag(commentsClosed), commentCount: toNumber(commentCount) }
}
