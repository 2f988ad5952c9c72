import type { WireFields, WireFlag, WireList, WireNumber } from '@/lib/wire'
import type { RecipientEntry } from '@/shell/recipients/recipientEntry'
import type { WireRecipientSet } from '@/shell/recipients/recipientSet'

export const RIGHT_KINDS = ['read', 'edit'] as const
export type RightKind = (typeof RIGHT_KINDS)[number]

/** Who may read or edit an article, besides those whom its category names. */
interface WireRightSetting extends WireRecipientSet {
  /** 5 for nobody, 3 for the members and groups as well, 2 for them alone. */
  base?: WireNumber | null
}

/** A member has a gender or is a placeholder for one, unless the entry says what it is. */
export type WireReviewer = RecipientEntry | { ID: WireNumber; gender?: unknown; isDummy?: unknown }

export interface WireReviewers extends WireRecipientSet {
  users?: readonly WireNumber[] | null
}

/** What only the form reads of an article. */
export interface WireArticleSettings
  extends
    WireFields<'templateID' | 'versionDeletionDays', WireNumber>,
    WireFields<'type' | 'reviewRate', string> {
  /** Who is told of changes: "creater", "editors", "everyone" or "individualSelection". */
  notify?: WireList<string>
  /** Of the individual selection. */
  recipients?: readonly WireNumber[] | null
  groupRecipients?: readonly WireNumber[] | null
  /** Only for those who may change them. */
  rights?:
    | (Partial<Record<RightKind, WireRightSetting | null>> & {
        includeExternals?: Partial<Record<RightKind, WireFlag>> | null
      })
    | never[]
    | null
  reviewRecipients?: WireList<WireReviewer> | WireReviewers
  notifyCreatorForReview?: WireFlag
}
