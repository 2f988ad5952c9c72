import type { WireArticleSettings } from '@/handbook/article/articleSettings'
import type { MetaMap } from '@/shell/meta/metaValues'
import { now } from '../clock'
import { defineState, type Demo } from '../state'

export interface DemoVersion {
  ID: number
  version: number
  /** A change that was too small for a version of its own. */
  isMinor: boolean
  title: string
  text: string
  /** Joined by commas. */
  tags: string
  createrID: number
  createTime: number
  poolID?: number
  approval: '' | 'pending' | 'declined'
  approverIDs: number[]
  feedback: string
  /** Who has marked the version for deletion. */
  trashUserID: number | null
}

export interface DemoArticle {
  ID: number
  zubID: number
  categoryID: number
  meta: MetaMap
  /** Oldest first. */
  versions: DemoVersion[]
  /** Articles that say the same in several languages share a group. */
  langGroup: number
  lang: string
  trashUserID: number | null
  /** By member ID: whether the article may go. */
  deletionVotes: Partial<Record<number, boolean>>
  reviewStartDate: number | null
  /** Days. */
  reviewInterval: number | null
  /** By member ID: when they first read the version in force. */
  readTimes: Partial<Record<number, number>>
  ignorerIDs: number[]
  observerIDs: number[]
  /** "TEMPLATE" for the hidden article of a template or a draft. */
  type: '' | 'TEMPLATE'
  templateID: number | null
  /** As the form has sent them. */
  settings: Omit<WireArticleSettings, 'type' | 'templateID'>
}

export type NewVersion = Pick<DemoVersion, 'title' | 'text' | 'createrID'> &
  Partial<Omit<DemoVersion, 'ID' | 'version'>>

const stateOf = defineState(() => ({
  articles: new Map<number, DemoArticle>(),
  // Apart from those of the posts: an announcement is asked for by the number alone.
  lastID: 500,
  lastVersionID: 900,
}))

export const isHidden = ({ type }: DemoArticle): boolean => type === 'TEMPLATE'

export const articlesOf = (demo: Demo): DemoArticle[] =>
  [...stateOf(demo).articles.values()].filter((article) => !isHidden(article))

/** Hidden ones too. */
export const findArticle = (demo: Demo, ID: number): DemoArticle | undefined => stateOf(demo).articles.get(ID)

export const removeArticle = (demo: Demo, { ID }: DemoArticle): void => void stateOf(demo).articles.delete(ID)

export function addVersion(demo: Demo, article: DemoArticle, content: NewVersion): DemoVersion {
  const version: DemoVersion = {
    isMinor: false,
    tags: '',
    createTime: now(),
    approval: '',
    approverIDs: [],
    feedback: '',
    trashUserID: null,
    ...content,
    ID: ++stateOf(demo).lastVersionID,
    version: article.versions.length + 1,
  }
  article.versions.push(version)
  return version
}

export function addArticle(
  demo: Demo,
  place: Pick<DemoArticle, 'zubID' | 'categoryID'> & Partial<Omit<DemoArticle, 'ID' | 'versions'>>,
): DemoArticle {
  const state = stateOf(demo)
  const article: DemoArticle = {
    langGroup: 0,
    lang: 'en_US.utf8.quivora',
    trashUserID: null,
    deletionVotes: {},
    meta: {},
    reviewStartDate: null,
    reviewInterval: null,
    readTimes: {},
    ignorerIDs: [],
    observerIDs: [],
    type: '',
    templateID: null,
    settings: { notify: ['creater', 'editors'] },
    ...place,
    ID: ++state.lastID,
    versions: [],
  }
  state.articles.set(article.ID, article)
  return article
}

/** The newest version that counts. An article that has yet to be approved has only its first one. */
export function currentOf({ versions }: DemoArticle): DemoVersion {
  const current = versions.findLast(({ approval }) => !approval) ?? versions[0]
  if (!current) throw new Error('An article has no version')
  return current
}

/** A newer version that waits for its approval, or was declined. */
export function pendingOf(article: DemoArticle): DemoVersion | undefined {
  const last = article.versions.at(-1)
  return last?.approval && last !== currentOf(article) ? last : undefined
}
