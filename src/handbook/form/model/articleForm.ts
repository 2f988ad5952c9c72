import type { Recipient } from '@/common/pickers/recipients/recipientRef'
import type { RightKind } from '../../article/articleSettings'

/** Who is told of the article besides its creator and its editors. */
export const NOTIFY = { nobody: 0, everybody: 1, chosen: 2 } as const
/** Who may read or edit it: as its category says, the listed ones as well, or nobody but them. */
export const RIGHT = { inherited: 0, additional: 1, restricted: 2 } as const

type Choice<Of> = Of[keyof Of]

/** Who is told, who has which right, and how often somebody reads the article again. */
export interface ArticleSettings {
  notifyCreator: boolean
  notifyEditor: boolean
  notifyChoice: Choice<typeof NOTIFY>
  recipientList: Recipient[]

  /** Nothing while the member has not been told of the rights, nor set them: they stay as they are. */
  rightChoice?: Record<RightKind, Choice<typeof RIGHT>> & { includeExternals: Record<RightKind, boolean> }
  rightLists: Record<RightKind, Recipient[]>

  needReviews: boolean
  /** Unix seconds. */
  reviewStartDate: number | null
  reviewRate: string
  /** Days. */
  reviewInterval: number | null
  individualUserSelection: boolean
  reviewRecipients: Recipient[]
  notifyCreatorForReview: boolean
}

/** Everything that the member can say about an article. */
export interface ArticleForm extends ArticleSettings {
  zubID: number
  title: string
  /** Markup. */
  text: string
  tags: string[]
  /** Null for the main category, the root of the zub's handbook. */
  category: number | null
  /** "" leaves it to the server. */
  lang: string
  /** The articles that say the same in other languages; 0 for none. */
  langGroup: number
  /** Of an edit: what has changed, and whether that makes a version of its own. */
  comments: string
  newVersion: boolean
  /** As stored. */
  versionDeletionDays: number | null
}

export const newSettings = (): ArticleSettings => ({
  notifyCreator: true,
  notifyEditor: true,
  notifyChoice: NOTIFY.nobody,
  recipientList: [],
  rightChoice: {
    read: RIGHT.inherited,
    edit: RIGHT.inherited,
    includeExternals: { read: true, edit: true },
  },
  rightLists: { read: [], edit: [] },
  needReviews: false,
  reviewStartDate: null,
  reviewRate: 'Monthly',
  reviewInterval: null,
  individualUserSelection: false,
  reviewRecipients: [],
  notifyCreatorForReview: true,
})

export const newArticleForm = (zubID: number): ArticleForm => ({
  ...newSettings(),
  zubID,
  title: '',
  text: '',
  tags: [],
  category: null,
  lang: '',
  langGroup: 0,
  comments: '',
  newVersion: false,
  versionDeletionDays: null,
})
