import { computed, onScopeDispose, ref, shallowRef, watch, type ShallowUnwrapRef } from 'vue'
import { is_offline } from '@/core/session/connection'
import { debounce } from '@/lib/debounce'

const SEARCH_PAUSE_MS = 300

interface PageRequest {
  /** "" asks for everything. */
  search: string
  /** For lists that count pages, from 1. */
  page: number
  /** For lists that count entries. */
  offset: number
}

interface Page<Item> {
  items: readonly Item[]
  hasMore: boolean
}

/**
 * A list that the server searches and sends in pages. Set `search`, and it starts anew after a short pause. Each entry is
 * held once, answers to an earlier search are dropped, and a page that failed is asked for again.
 */
export function usePagedSearch<Item>(
  load: (request: PageRequest) => Promise<Page<Item>>,
  keyOf: (item: Item) => number | string,
) {
  const search = ref('')
  const items = shallowRef<readonly Item[]>([])
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const hasMore = ref(true)
  let page = 0
  let generation = 0
  onScopeDispose(() => generation++)

  /** Entries that are held already are replaced in their place. */
  function merge(found: readonly Item[], where: 'before' | 'after'): void {
    const fresh = new Map(found.map((item) => [keyOf(item), item]))
    const held = items.value.map((item) => {
      const key = keyOf(item)
      const newer = fresh.get(key) ?? item
      fresh.delete(key)
      return newer
    })
    items.value = where === 'before' ? [...fresh.values(), ...held] : [...held, ...fresh.values()]
  }

  async function fetch(
    request: Omit<PageRequest, 'search'>,
    accept: (answer: Page<Item>) => void,
  ): Promise<void> {
    const own = ++generation
    isLoading.value = true
    hasFailed.value = false
    try {
      const answer = await load({ search: search.value.trim(), ...request })
      if (own === generation) accept(answer)
    } catch {
      if (own === generation) hasFailed.value = true
    } finally {
      if (own === generation) isLoading.value = false
    }
  }

  async function loadMore(): Promise<void> {
    if (isLoading.value || !hasMore.value) return
    await fetch({ page: page + 1, offset: items.value.length }, (answer) => {
      page++
      hasMore.value = answer.hasMore
      merge(answer.items, 'after')
    })
  }

  /** Drops what is shown and begins with the first page. */
  function restart(): Promise<void> {
    generation++
    isLoading.value = false
    page = 0
    items.value = []
    hasMore.value = true
    return loadMore()
  }

  /** Reads the first page again, as after a lost connection. The further pages stay. */
  async function refresh(): Promise<void> {
    if (page === 0) return restart()
    await fetch({ page: 1, offset: 0 }, (answer) => merge(answer.items, 'before'))
  }

  const restartSoon = debounce(() => void restart(), SEARCH_PAUSE_MS)
  watch(() => search.value.trim(), restartSoon)

  return {
    search,
    items,
    isLoading,
    hasFailed,
    hasMore,
    loadMore,
    restart,
    refresh,
    merge,
    /** For a `LoadState` around the list. A further page that fails is its `LoadMore`'s to tell. */
    load: {
      isLoading,
      failure: computed(() => (hasFailed.value && items.value.length === 0) || undefined),
      isOffline: is_offline,
      reload: loadMore,
    },
  }
}

/** What `FoundRows` reads of it, behind `proxyRefs`. */
export type PagedList = Pick<
  ShallowUnwrapRef<ReturnType<typeof usePagedSearch>>,
  'load' | 'hasMore' | 'isLoading' | 'hasFailed' | 'loadMore'
>
