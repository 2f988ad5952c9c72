import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { ensureHolds, RefusedError } from '@/core/http/answers'
import { t } from '@/i18n/lang'
import { isRecord, toFlag, toList, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'
import type { WireRecipientSet } from '@/shell/recipients/recipientSet'
import type { MetaMap } from '@/shell/meta/metaValues'
import type { ArticleRecord, ArticleVersionRecord, WireArticle } from './articleRecord'
import { hasPendingVersion, toArticle } from './articleRecord'

type ArticleRight = 'approve' | 'administrate' | 'delete' | 'edit'

export interface ArticleAnswer {
  success?: boolean
  isHelpZub?: WireFlag
  /** Missing when the member may not read it, or when it is gone. */
  article?: WireArticle | null
  /** "article_access_denied" or "article_not_found". */
  info?: string | null
  /** Markup. */
  feedback?: string | null
  meta?: MetaMap | never[] | null
  attachements?: WireList<AttachmentRecord>
  /** As a category has it: 0 or null when nobody has to approve. */
  approvalPermission?: WireRecipientSet | WireNumber | null
  approvalCount?: WireNumber | null
  currentUserRights?: Partial<Record<ArticleRight, WireFlag>> | never[] | null
  isLocked?: WireFlag
}

export interface ArticleDetail {
  article: ArticleRecord
  /** It belongs to a handbook that every member may read, whatever their zubs. */
  isHelpZub: boolean
  /** What an approver has said about the declined version. Markup. */
  feedback: string
  meta: MetaMap
  attachements: AttachmentRecord[]
  /** Who may approve a version, and how many have to. */
  approvers: WireRecipientSet
  approvalCount: number
  rights: Record<ArticleRight, boolean>
}

/** Says why there is no article. */
export const absenceText = (isGone: boolean): string =>
  isGone
    ? t('This article does not exist or was deleted.', 'handbook')
    : t('You have no read access to this article or it was deleted.', 'handbook')

/** The answer holds no article, for a reason that the member is told. */
export class NoArticleError extends RefusedError {
  constructor(readonly info: string) {
    super({ success: false, error: info || 'The answer holds no article' })
  }
}

export function toArticleDetail(answer: ArticleAnswer): ArticleDetail {
  ensureHolds(answer, 'article', 'info', 'isHelpZub')
  const { article, info, isHelpZub, feedback, meta, attachements } = answer
  const { approvalPermission, approvalCount, currentUserRights } = answer
  if (!article) throw new NoArticleError(info ?? '')
  const given = new Map(Object.entries<WireFlag>(currentUserRights ?? {}))
  return {
    article: toArticle(article),
    isHelpZub: toFlag(isHelpZub),
    feedback: typeof feedback === 'string' ? feedback : '',
    meta: isRecord(meta) ? meta : {},
    attachements: toList(attachements),
    approvers: isRecord(approvalPermission) ? approvalPermission : {},
    approvalCount: toNumber(approvalCount),
    rights: {
      approve: toFlag(given.get('approve')),
      administrate: toFlag(given.get('administrate')),
      delete: toFlag(given.get('delete')),
      edit: toFlag(given.get('edit')),
    },
  }
}

/** What a member sees first: what they have to approve, or have proposed themselves, else what is in force. */
export function versionFor({ article, rights }: ArticleDetail, memberID: number): ArticleVersionRecord {
  const { curentVersion, pendingVersion } = article
  if (!pendingVersion) return curentVersion
  const concernsThem = (hasPendingVersion(article) && rights.approve) || pendingVersion.createrID === memberID
  return concernsThem ? pendingVersion : curentVersion
}
