import { onScopeDispose } from 'vue'
import { ajax, type StoredPlace } from '@/core/http/ajax'
import type { Page, PageAnswer } from './pages'
import type { usePagedList } from './usePagedList'

interface LeftPages<Item, Answer> {
  of: string
  pages: Page<Item, Answer>[]
}

/**
 * Keeps what a list shows around the entry that is opened, until the member comes back from there or the app ends. `of` tells what
 * the list is about, or nothing before it has loaded.
 */
export function useLeftPages<Item, Answer extends PageAnswer>(
  paged: ReturnType<typeof usePagedList<Item, Answer>>,
  name: string,
  now: () => { of: string | undefined; lastEntry: string | undefined },
) {
  const key = `left${name}`
  onScopeDispose(() => {
    const { of, lastEntry } = now()
    if (of === undefined || !lastEntry) return
    const left: LeftPages<Item, Answer> = { of, pages: paged.pagesAround(lastEntry) }
    ajax.passing().cacheItem(key, left)
  })

  /** Shows it again, if it is there. It is out of date by then, so `refresh` the list. */
  async function restore(place?: StoredPlace): Promise<boolean> {
    const { of, lastEntry } = now()
    const left = lastEntry ? await ajax.passing().getItem<LeftPages<Item, Answer>>(key) : null
    if (left?.of !== of || !left?.pages.length) return false
    paged.restore(left.pages, place)
    return true
  }
  return { restore }
}
