import type { PostKind } from '@/posts/post/postKinds'
import type { Deactivation } from '@/posts/post/postRecord'
import { defineState, type Demo } from '../state'
import { audience, type Audience } from '../tasks/task'

export interface DemoPost {
  ID: number
  kind: PostKind
  zubID: number
  createrID: number
  /** When it is published. */
  createTime: number
  title: string
  text: string
  /** Joined by commas. */
  tags: string
  /** 0 for its recipients only, 1 for all who look for it, 2 for everybody. */
  readPublic: number
  recipients: Audience
  /** Groups that may read a handover without being its recipients. */
  additionalReaders: number[]
  recipientEdit: boolean
  /** "TEMPLATE" for the hidden item of a template or draft, "BOT", "API" or nothing. */
  type: string
  isDraft: boolean
  templateID: number | null
  poolID?: number
  deactivate: Deactivation
  deactivateOn: number
  deactivateActivity: number
  deactivateTime: number
  updateHistory: { userID: number; createTime: number }[]

  /** By member ID, in Unix seconds. */
  readTimes: Partial<Record<number, number>>
  likes: Partial<Record<number, number>>
  unreadFor: number[]
  archiverIDs: number[]
  ignorerIDs: number[]

  categoryID: number
  status: { color: string; reason: string; createTime: number; userID: number }

  checklistID?: number
  /** Whom a talk with a guest is with. */
  guestName?: string
  apiType?: string
  jobs: { ID: number; status: string; polls: number; fields: unknown }[]
}

export type NewPost = Pick<DemoPost, 'kind' | 'zubID' | 'createrID' | 'title'> & Partial<Omit<DemoPost, 'ID'>>

// All kinds share their IDs, as some requests name a post by nothing else.
const stateOf = defineState(() => ({ posts: new Map<number, DemoPost>(), lastID: 0 }))

export const postsOf = (demo: Demo, kind?: PostKind): DemoPost[] =>
  [...stateOf(demo).posts.values()].filter((post) => !kind || post.kind === kind)

export function findPost(demo: Demo, kind: PostKind, ID: number): DemoPost | undefined {
  const post = stateOf(demo).posts.get(ID)
  return post?.kind === kind ? post : undefined
}

export const removePost = (demo: Demo, { ID }: Pick<DemoPost, 'ID'>): void =>
  void stateOf(demo).posts.delete(ID)

export const isHidden = ({ type }: DemoPost): boolean => type === 'TEMPLATE'

export function addPost(demo: Demo, content: NewPost): DemoPost {
  const state = stateOf(demo)
  const createTime = content.createTime ?? Math.floor(Date.now() / 1000)
  const post: DemoPost = {
    text: '',
    tags: '',
    readPublic: 1,
    recipients: audience(),
    additionalReaders: [],
    recipientEdit: false,
    type: '',
    isDraft: false,
    templateID: null,
    deactivate: '',
    deactivateOn: 0,
    deactivateActivity: 0,
    deactivateTime: 0,
    updateHistory: [],
    readTimes: { [content.createrID]: createTime },
    likes: {},
    unreadFor: [],
    archiverIDs: [],
    ignorerIDs: [],
    categoryID: 0,
    status: { color: 'yellow', reason: 'initial status', createTime, userID: content.createrID },
    jobs: [],
    ...content,
    createTime,
    ID: ++state.lastID,
  }
  state.posts.set(post.ID, post)
  return post
}
