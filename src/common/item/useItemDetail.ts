import type { CommentedItem } from '../comments/useItemComments'
import { useItemNews, type ItemNewsOptions } from './useItemNews'
import { useItemRead, type ItemReadOptions } from './useItemRead'
import { useItemThread } from './useItemThread'
import { useSheetsAbove } from './useSheetsAbove'
import { useUnread } from './useUnread'

export interface ItemDetailOptions<Detail> extends ItemReadOptions<Detail>, ItemNewsOptions<Detail> {
  /** What the item says about its comments; nothing for one that has none. */
  commentsOf?: (detail: Detail) => CommentedItem | undefined
}

/**
 * The loading side of an item's detail, which `LoadState` shows like any load: the item as the server last told it,
 * kept current, with its comments. A screen that needs only some of the steps calls those.
 */
export function useItemDetail<Detail>({
  commentsOf = () => undefined,
  ...options
}: ItemDetailOptions<Detail>) {
  const source = useItemRead(options)
  useSheetsAbove(source)
  const { lastActivity } = useItemNews(source, options, (activity) => pointOutNewComment(activity))
  const { commentApi, pointOutNewComment, ...news } = useItemThread(
    source,
    { commentsOf, everyReadCounts: options.everyReadCounts },
    () => lastActivity.value,
  )
  return { ...source, lastActivity, commentApi, unread: useUnread(source, options, news) }
}
