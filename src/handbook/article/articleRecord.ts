import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { knownEntries } from '@/common/sending/knownEntries'
import type { RoleEntries } from '@/common/ignoring/ignoreFeature'
import { user } from '@/core/session/user'
import { currentTime } from '@/lib/dates/currentTime'
import {
  toFlag,
  toList,
  toNumber,
  toText,
  type WireFields,
  type WireFlag,
  type WireList,
  type WireNumber,
} from '@/lib/wire'
import { contentOf } from '@/ui/markup/inert'
import type { WireArticleSettings } from './articleSettings'

export type WireVersion = WireFields<
  'ID' | 'version' | 'createrID' | 'createTime' | 'trashUserID' | 'attachementPoolID',
  WireNumber
> &
  WireFields<'title' | 'text' | 'tags' | 'approval', string> & {
    attachements?: WireList<AttachmentRecord>
    approvals?: WireList<{ reviewerID?: WireNumber | null }>
  }

/** One state of an article's content. Times are Unix seconds. */
export interface ArticleVersionRecord {
  ID: number
  version: number
  title: string
  /** Markup. */
  text: string
  tags: string[]
  createrID: number
  createTime: number
  attachements: AttachmentRecord[]
  attachementPoolID: number
  /** "pending" while it waits for its approval, "declined" once somebody has refused it. */
  approval: string
  /** The members who have approved it. */
  approverIDs: number[]
  /** Who has marked it for deletion; 0 for nobody. */
  trashUserID: number
}

type ArticleNumber =
  | 'zubID'
  | 'categoryID'
  | 'currentVersionID'
  | 'approvalVersion'
  | 'langGroup'
  | 'trashUserID'
  | 'reviewStartDate'
  | 'reviewInterval'

export interface WireArticle
  extends WireFields<ArticleNumber, WireNumber>, WireFields<'lang', string>, WireArticleSettings {
  ID: WireNumber
  itemType?: string
  parents?: WireList<{ ID?: WireNumber; name?: string | null }>
  curentVersion?: WireVersion | null
  pendingVersion?: WireVersion | null
  roles?: RoleEntries | null
  trash?: WireFlag
}

/** An article of a zub's handbook. */
export interface ArticleRecord extends Record<ArticleNumber, number> {
  ID: number
  itemType: 'article'
  lang: string
  /** It has been deleted, and is no longer voted on. */
  trash: boolean
  /** The names of its categories, from the root down. */
  path: string[]
  curentVersion: ArticleVersionRecord
  /** Waits for its approval, or is the member's own and was declined. */
  pendingVersion?: ArticleVersionRecord
  roles: RoleEntries
}

export function toVersion(wire: WireVersion): ArticleVersionRecord {
  return {
    ID: toNumber(wire.ID),
    version: toNumber(wire.version),
    title: wire.title ?? '',
    text: wire.text ?? '',
    tags: (wire.tags ?? '').split(',').filter(Boolean),
    createrID: toNumber(wire.createrID),
    createTime: toNumber(wire.createTime),
    attachements: toList(wire.attachements),
    attachementPoolID: toNumber(wire.attachementPoolID),
    approval: wire.approval ?? '',
    approverIDs: toList(wire.approvals).map(({ reviewerID }) => toNumber(reviewerID)),
    trashUserID: toNumber(wire.trashUserID),
  }
}

/**
 * Only a version that waits for its approval, or one that was refused it: that concerns nobody but its author. The server
 * may also send an empty record.
 */
function toProposal(wire: WireArticle['pendingVersion']): ArticleVersionRecord | undefined {
  const isOwn = toNumber(wire?.createrID) === user.get().ID
  const isProposed = wire?.approval === 'pending' || (wire?.approval === 'declined' && isOwn)
  return isProposed ? toVersion(wire) : undefined
}

export function toArticle(wire: WireArticle): ArticleRecord {
  knownEntries.note('article', toNumber(wire.ID))
  return {
    ID: toNumber(wire.ID),
    itemType: 'article',
    zubID: toNumber(wire.zubID),
    categoryID: toNumber(wire.categoryID),
    currentVersionID: toNumber(wire.currentVersionID),
    approvalVersion: toNumber(wire.approvalVersion),
    langGroup: toNumber(wire.langGroup),
    trashUserID: toNumber(wire.trashUserID),
    reviewStartDate: toNumber(wire.reviewStartDate),
    reviewInterval: toNumber(wire.reviewInterval),
    lang: toText(wire.lang),
    trash: toFlag(wire.trash),
    path: toList(wire.parents).flatMap(({ name }) => name ?? []),
    curentVersion: toVersion(wire.curentVersion ?? {}),
    pendingVersion: toProposal(wire.pendingVersion),
    roles: wire.roles ?? [],
  }
}

/** Whether somebody who has read the one knows what the other says. */
export function hasSameContent(one: ArticleRecord, other: ArticleRecord): boolean {
  const [read, now] = [one, other].map((article) =>
    [article.curentVersion, article.pendingVersion].map(
      (version) =>
        version && [version.title, contentOf(version.text), version.attachements.map(({ ID }) => ID)],
    ),
  )
  return JSON.stringify(read) === JSON.stringify(now)
}

/** The day has come on which somebody should read the article again. */
export const isReviewDue = ({ reviewStartDate }: ArticleRecord): boolean =>
  reviewStartDate > 0 && reviewStartDate * 1000 <= currentTime().getTime()

/** A newer version that somebody has yet to approve. */
export const hasPendingVersion = ({ pendingVersion }: ArticleRecord): boolean =>
  pendingVersion !== undefined && pendingVersion.approval !== 'declined'

/** The same, or the article as a whole has yet to be approved. */
export const waitsForApproval = (article: ArticleRecord): boolean =>
  hasPendingVersion(article) || article.curentVersion.approval === 'pending'
