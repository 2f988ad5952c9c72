import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { ensureHolds } from '@/core/http/answers'
import { toFlag, toList, toNumber, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'
import type { ArticleRecord, ArticleVersionRecord, WireArticle } from './articleRecord'
import { hasPendingVersion, toArticle } from './articleRecord'

type ArticleRight = 'approve' | 'delete' | 'edit' | 'administrate'

export interface ArticleAnswer {
  success?: boolean
  isHelpZub?: WireFlag
  /** Missing when the member may not read it, or when it is gone. */
  article?: WireArticle | null
  /** "article_access_denied" or "article_not_found". */
  info?: string | null
  /** Markup. */
  feedback?: string | null
  attachements?: WireList<AttachmentRecord>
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
  attachements: AttachmentRecord[]
  /** How many members have to approve a version. */
  approvalCount: number
  rights: Record<ArticleRight, boolean>
}

/** The answer holds no article, for a reason that the member is told. */
export class NoArticleError extends Error {
  override readonly name = 'NoArticleError'

  constructor(readonly info: string) {
    super(info || 'The answer holds no article')
  }
}

export function toArticleDetail(answer: ArticleAnswer): ArticleDetail {
  const { article, info, isHelpZub, feedback, attachements, approvalCount, currentUserRights } = ensureHolds(
    answer,
    'article',
    'info',
  )
  if (!article) throw new NoArticleError(info ?? '')
  const given = new Map(Object.entries<WireFlag>(currentUserRights ?? {}))
  return {
    article: toArticle(article),
    isHelpZub: toFlag(isHelpZub),
    feedback: typeof feedback === 'string' ? feedback : '',
    attachements: toList(attachements),
    approvalCount: toNumber(approvalCount),
    rights: {
      approve: toFlag(given.get('approve')),
      delete: toFlag(given.get('delete')),
      edit: toFlag(given.get('edit')),
      administrate: toFlag(given.get('administrate')),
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
