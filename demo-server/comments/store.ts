/*
 * Holds the comments of all areas in the demo's state, as pools of threads under one key per item.
 * Pools and threads are made when first asked for, so callers need no setup. The writing side adds
 * through addComment, and embedComments turns a pool into what one viewer receives.
 */
import type { WireComment, WireCommentPool } from '@/common/comments/commentRecord'
import { hasBlocked } from '../moderation/blocks'
import { defineState, type Demo } from '../state'
import { embedAttachments } from '../uploads/pools'

export interface DemoComment {
  ID: number
  createrID: number
  text: string
  createTime: number
  updateTime?: number
  isReplyTo?: number
  filePoolID?: number
}

export interface DemoThread {
  ID: number
  type: 'STANDARD' | 'BOT'
  isOpen: boolean
  comments: DemoComment[]
}

/** Names an item among those of all areas: "task:10008", "work:12". */
export type PoolKey = `${string}:${number}`

/**
 * Pools, threads and comments share this counter. On a fresh demo the first item gets pool 1,
 * thread 2 and comment 3.
 */
const stateOf = defineState(() => ({
  lastID: 0,
  pools: new Map<PoolKey, { ID: number; threads: DemoThread[] }>(),
}))

const nextID = (demo: Demo) => ++stateOf(demo).lastID

/**
 * Asking is enough to create the pool, so its ID stays the same from the first look on.
 */
export function poolOf(demo: Demo, key: PoolKey) {
  const { pools } = stateOf(demo)
  const pool = pools.get(key) ?? { ID: nextID(demo), threads: [] }
  pools.set(key, pool)
  return pool
}

/** It is made when first needed. */
export function threadOf(demo: Demo, key: PoolKey, type: DemoThread['type'] = 'STANDARD'): DemoThread {
  const { threads } = poolOf(demo, key)
  const known = threads.find((thread) => thread.type === type)
  if (known) return known
  const thread = { ID: nextID(demo), type, isOpen: true, comments: [] }
  threads.push(thread)
  return thread
}

export function addComment(demo: Demo, thread: DemoThread, content: Omit<DemoComment, 'ID'>): DemoComment {
  const comment = { ...content, ID: nextID(demo) }
  thread.comments.push(comment)
  return comment
}

/**
 * Reads the map directly, so that counting does not create a pool. An unknown key gives an empty
 * list.
 */
export const commentsOf = (demo: Demo, key: PoolKey): DemoComment[] =>
  stateOf(demo)
    .pools.get(key)
    ?.threads.flatMap(({ comments }) => comments) ?? []

export const countComments = (demo: Demo, key: PoolKey): number => commentsOf(demo, key).length

/**
 * An item's `commentPool` as this member gets it. `extend` adds an area's own fields to each comment:
 *
 *     commentPool: embedComments(demo, `news:${news.ID}`, userID)
 */
export function embedComments(
  demo: Demo,
  key: PoolKey,
  viewerID: number,
  extend?: (comment: DemoComment) => Partial<WireComment>,
): WireCommentPool {
  // Makes sure that even an item without comments is sent with a standard thread.
  threadOf(demo, key)
  const { ID, threads } = poolOf(demo, key)

  function toWire(thread: DemoThread, comment: DemoComment): WireComment {
    // The pool's number stays on the server, and embedAttachments supplies the fields sent in its
    // place.
    const { filePoolID, ...fields } = comment
    const files = embedAttachments(demo, filePoolID)
    // The area's fields come last, so they win over those before them.
    return { ...fields, ...files, threadID: thread.ID, contentType: 'text/html', ...extend?.(comment) }
  }

  return {
    ID,
    threads: threads.map((thread) => {
      // The count follows this filtered list, so it can be lower than countComments. Keyed by
      // number, the comments come out in ascending ID order, which is the order of creation.
      const shown = thread.comments.filter(({ createrID }) => !hasBlocked(demo, viewerID, createrID))
      return {
        ID: thread.ID,
        type: thread.type,
        open: Number(thread.isOpen),
        commentCount: shown.length,
        comments: Object.fromEntries(shown.map((comment) => [comment.ID, toWire(thread, comment)])),
      }
    }),
  }
}
