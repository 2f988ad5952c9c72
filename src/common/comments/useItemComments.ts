import { nextTick, onScopeDispose, shallowRef } from 'vue'
import { meansNotFound } from '@/core/http/meansNotFound'
import { isFinalRefusal } from '@/core/http/refusals'
import { zubs } from '@/core/zubs/zubs'
import { detached } from '@/lib/detached'
import { untilAnswered } from '@/lib/useRetries'
import { toFlag } from '@/lib/wire'
import { offerFromGone, waitingAt } from '../form/kept/leftForms'
import {
  asyncRecipientsSearch,
  type RecipientSearchOptions,
} from '../pickers/recipients/asyncRecipientsSearch'
import type { CommentSubject, WireCommentPool } from './commentRecord'
import { COMMENT_CHANGES, commentsApi, type CommentApi } from './commentsApi'
import type { CommentAnswer } from './commentWrites'

/** What an item says about its comments. */
export interface CommentedItem {
  /** Such as "tasks2/comments". */
  base: string
  subject: CommentSubject
  pool: WireCommentPool | null | undefined
  /** Reads it anew, also when the item's screen has gone. */
  readPool: () => Promise<WireCommentPool | null | undefined>
  /** The item has no other day, and so is the same on any. */
  isOnly?: boolean
  /** The member's right `comment` on the item. */
  allowComment: boolean
  /** Outside members who are barred from the item's area cannot be mentioned. */
  exclusionCriteria?: RecipientSearchOptions['exclusionCriteria']
  /** Whether groups without members can be mentioned. */
  withEmptyGroups?: boolean
  /** The only ones who can be mentioned, for an item that not everybody in its zub sees. */
  audience?: Pick<RecipientSearchOptions, 'memberIDs' | 'groupIDs'>
}

/** A comment interface with the editor options and the mentions of the item's zub. */
export function getCommentApi({
  base,
  subject,
  pool,
  allowComment,
  exclusionCriteria,
  withEmptyGroups,
  audience,
}: CommentedItem) {
  const api = commentsApi.getApi(base, subject, pool)
  const zub = zubs.get()[subject.zubID]
  Object.assign(api.editorApi, zub?.editorOptions)
  if (toFlag(zub?.hideAtUserAddressing)) api.editorApi.hideAtUserAddressing = true
  api.editorApi.setSearchApi(
    asyncRecipientsSearch.get({ zubs: subject.zubID, exclusionCriteria, withEmptyGroups, ...audience }),
  )
  api.options.allowComment = allowComment
  return api
}

/** Asks the server until it says whether an item can still be read. */
function isGone(readPool: () => Promise<unknown> = () => Promise.resolve()): Promise<boolean> {
  const ask = () =>
    readPool().then(
      () => false,
      (failure: unknown) => {
        if (isFinalRefusal(failure)) return meansNotFound(failure)
        throw failure
      },
    )
  return detached(() => untilAnswered(ask))
}

/**
 * The comments of a detail screen. Call `show` with every load of the item, and give `commentApi` to
 * `CommentThread`. `reload` is called after each write, also after a failed one: it may have arrived all the same.
 */
export function useItemComments(reload: (answer?: CommentAnswer) => unknown) {
  const commentApi = shallowRef<CommentApi>()

  function create(item: CommentedItem): CommentApi {
    const api = getCommentApi(item)
    for (const name of COMMENT_CHANGES) api.on(name, (answer) => void reload(answer))
    api.on('commentError', () => void reload())
    return api
  }

  /** A load in the background leaves alone what is marked as new and what is folded away. */
  function show(item: CommentedItem, { background = false } = {}): void {
    const api = (commentApi.value ??= create(item))
    api.setSubject(item.subject)
    api.setCommentPool(item.pool)
    api.options.allowComment = item.allowComment
    api.options.readPool = item.readPool
    api.options.isOnly = item.isOnly
    if (!background) markNews(item.subject.previousReadTime)
  }

  /** Marks what has come since the member last read the item, and folds away the older comments. */
  function markNews(previousReadTime: CommentSubject['previousReadTime']): void {
    commentApi.value?.snapshotInitialComments(previousReadTime)
    commentApi.value?.computeHiddenCommentCount()
  }

  /** With an item that is gone its thread goes, too. What waits there can then be copied elsewhere. */
  async function offerWritten(): Promise<void> {
    // Until then the field is on show.
    await nextTick()
    const api = commentApi.value
    const address = api?.getAddress() ?? ''
    if (waitingAt(address) && (await isGone(api?.options.readPool))) offerFromGone(address)
  }
  onScopeDispose(() => void offerWritten())

  return { commentApi, show, markNews, offerWritten }
}
