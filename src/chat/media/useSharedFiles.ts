import { proxyRefs } from 'vue'
import { usePagedSearch } from '../core/usePagedSearch'
import { followDeletions } from './followDeletions'
import { mediaApi, type FileKind } from './mediaApi'

const PAGE_SIZE = 15

/** The files of a kind that were shared in a chat, as far as the member has scrolled. */
export function useSharedFiles(chatID: number, kind: FileKind) {
  const list = usePagedSearch(
    async ({ offset }) => {
      const items = await mediaApi.getAttachments(chatID, kind, offset, PAGE_SIZE)
      return { items, hasMore: items.length === PAGE_SIZE }
    },
    ({ ID }) => ID,
  )
  void list.loadMore()
  followDeletions(chatID, list.refresh)
  return proxyRefs(list)
}
