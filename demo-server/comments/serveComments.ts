/*
 * Serves writing, editing, deleting, opening and closing of comments for any area. Each request
 * first passes through the area's `hostOf`, which yields the item, its pool key and the caller's
 * rights. The shared `write` wrapper then checks the pool and runs the action on the threads in
 * the store. Only a new comment sends notifications. A refusal is thrown, so an action's checks
 * stand before the changes they guard.
 */
import type { Api, Call } from '../api'
import { now } from '../clock'
import { memberOf } from '../hotel/hotel'
import type { DemoItem } from '../items/registry'
import { notify } from '../notifications/notify'
import { badRequest, refuse } from '../refusals'
import type { Demo } from '../state'
import { plainText } from '../tasks/names'
import { attachmentsOf, bindTicket } from '../uploads/pools'
import { mentionedIn } from './mentions'
import { addComment, poolOf, threadOf, type DemoComment, type DemoThread, type PoolKey } from './store'

/** The item that a comment request is about, as its area sees it for the caller. */
export interface CommentHost {
  /**
   * Selects the pool that the whole request works on.
   */
  key: PoolKey
  item: DemoItem
  /** Who is told of a new comment, besides those whom it mentions or answers. */
  concernedIDs: number[]
  /**
   * Governs reopening as well as closing.
   */
  mayClose: boolean
  /** The action types of its notifications, where the area has its own. */
  actionTypes?: { mention: string; comment: string }
  /**
   * Called for each new comment, with an empty list if nobody is mentioned.
   */
  onMention?: (userIDs: number[]) => void
  /** Further fields of every answer. */
  answer?: () => object
}

function announce(demo: Demo, host: CommentHost, comment: DemoComment, answered?: DemoComment): void {
  const tell = (userIDs: number[], actionType: string, text: string) => {
    // Drops the 0 that stands for "answers nobody", and members who cannot see the item. An item
    // without isVisibleTo counts as visible to all.
    const readers = userIDs.filter((ID) => ID && (host.item.isVisibleTo?.(ID) ?? true))
    notify(demo, readers, host.item, {
      actorID: comment.createrID,
      actionType,
      text,
      quote: plainText(comment.text),
    })
  }
  const mentioned = mentionedIn(demo, comment.text)
  // Whoever is mentioned gets only the mention. With concernedIDs [2, 3], an answered author 5 and
  // a mention of 3, the others are [2, 5].
  const others = [...host.concernedIDs, answered?.createrID ?? 0].filter((ID) => !mentioned.includes(ID))
  const { mention, comment: commented } = host.actionTypes ?? {
    mention: 'commentMention',
    comment: 'addComment',
  }
  // Comes before both notifications, so the area's change is in place when they are sent.
  host.onMention?.(mentioned)
  tell(mentioned, mention, 'mentioned you in a comment')
  tell(others, commented, 'commented')
}

/** Adds the five comment endpoints under "<area>/comments". `hostOf` refuses an item that the caller may not see. */
export function serveComments(api: Api, area: string, hostOf: (call: Call) => CommentHost): void {
  const { demo } = api

  function write(action: string, apply: (call: Call, host: CommentHost) => void): void {
    api.post(`${area}/comments/${action}`, (call) => {
      const host = hostOf(call)
      const { ID } = poolOf(demo, host.key)
      // The item's own ID is the fallback, so a request without poolID passes and only a different
      // number is rejected.
      if (call.body.number('poolID', ID) !== ID) badRequest("poolID is not the item's")
      apply(call, host)
      return { success: true, ...host.answer?.() }
    })
  }

  // Searches this item's threads alone, so the ID of a comment on another item counts as deleted.
  function find({ key }: CommentHost, commentID: number): [DemoThread, DemoComment] {
    for (const thread of poolOf(demo, key).threads) {
      const comment = thread.comments.find(({ ID }) => ID === commentID)
      if (comment) return [thread, comment]
    }
    return refuse('This comment has been deleted.')
  }

  write('create', ({ body, userID }, host) => {
    const { threads } = poolOf(demo, host.key)
    // IDs start at 1, so the fallback 0 matches no thread. A missing or unknown threadID leads to
    // the item's standard thread.
    const thread = threads.find(({ ID }) => ID === body.number('threadID', 0)) ?? threadOf(demo, host.key)
    if (!thread.isOpen) refuse('Comments are closed.')
    const isReplyTo = body.number('reply', 0) || undefined
    const answered = thread.comments.find(({ ID }) => ID === isReplyTo)
    // A reply to a reply is rejected, which keeps each thread at two levels.
    if (answered?.isReplyTo) badRequest('replies are one level deep')

    const text = body.text('text')
    const filePoolID = body.has('ticket') ? bindTicket(demo, body.text('ticket')) : undefined
    // An empty text is allowed if the ticket brought at least one attachment.
    if (!text && !attachmentsOf(demo, filePoolID).length) refuse('The comment is empty.')
    const comment = addComment(demo, thread, {
      createrID: userID,
      createTime: now(),
      text,
      isReplyTo,
      filePoolID,
    })
    announce(demo, host, comment, answered)
  })

  write('saveComment', ({ body, userID }, host) => {
    const [, comment] = find(host, body.number('commentID'))
    if (comment.createrID !== userID) refuse('You can only edit your own comments.')
    comment.text = body.text('text')
    comment.updateTime = now()
    // The present pool is handed over with the ticket. Without a ticket the attachments stay as
    // they are.
    if (body.has('ticket')) comment.filePoolID = bindTicket(demo, body.text('ticket'), comment.filePoolID)
  })

  write('delete', ({ body, userID }, host) => {
    const [thread, comment] = find(host, body.number('id'))
    const mayDelete = comment.createrID === userID || Boolean(memberOf(demo, userID).record.isAdmin)
    // A closed thread blocks deletion for admins too.
    if (!mayDelete || !thread.isOpen) refuse('You cannot delete this comment.')
    thread.comments = thread.comments.filter((other) => other !== comment)
  })

  for (const action of ['open', 'close']) {
    write(action, (_call, host) => {
      if (!host.mayClose) refuse('no permission')
      // Acts on the standard thread, and makes it if the item has none yet.
      threadOf(demo, host.key).isOpen = action === 'open'
    })
  }
}
