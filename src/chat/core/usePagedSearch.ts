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
  /** How far a refresh goes. What was held beyond that is read again when it is scrolled to. */
  isEnough = (found: readonly Item[], held: readonly Item[]) => found.length >= held.length,
) {
  const search = ref('')
  const items = shallowRef<readonly Item[]>([])
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const hasMore = ref(true)
  const isLoaded = ref(false)
  /** No page can follow what is held before that has been read anew. */
  const isOutdated = ref(true)
  let page = 0
  let generation = 0
  let underWay = Promise.resolve()
  onScopeDispose(() => generation++)

  const find = (key: number | string) => items.value.find((item) => keyOf(item) === key)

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

  /** Changes an entry, if it is held. */
  function change(key: number | string, toNext: (item: Item) => Partial<Item>): void {
    const item = find(key)
    if (item) merge([{ ...item, ...toNext(item) }], 'before')
  }

  /** Drops what is not listed any more. What has come in since stays. */
  function dropMissing(held: readonly Item[], found: readonly Item[]): void {
    const gone = new Set(held.map(keyOf))
    for (const item of found) gone.delete(keyOf(item))
    items.value = items.value.filter((item) => !gone.has(keyOf(item)))
  }

  /** Reads the next page or, where that is due, those that are held. A call made meanwhile waits for the same. */
  function loadMore(): Promise<void> {
    if (!isLoading.value && (hasMore.value || isOutdated.value)) underWay = read()
    return underWay
  }

  async function read(): Promise<void> {
    const own = ++generation
    const isAnew = isOutdated.value
    const held = items.value
    const found: Item[] = []
    if (isAnew) page = 0
    isOutdated.value = false
    hasFailed.value = false
    isLoading.value = true
    try {
      do {
        const offset = isAnew ? found.length : held.length
        const answer = await load({ search: search.value.trim(), page: page + 1, offset })
        if (own !== generation) return
        merge(answer.items, page === 0 ? 'before' : 'after')
        found.push(...answer.items)
        page++
        hasMore.value = answer.hasMore
      } while (isAnew && isLoaded.value && hasMore.value && !isEnough(found, held))
      if (isAnew) dropMissing(held, found)
      isLoaded.value = true
    } catch {
      if (own !== generation) return
      // There may be more by now, and the end of the list offers another try.
      hasMore.value = true
      hasFailed.value = true
      isOutdated.value ||= isAnew
    } finally {
      if (own === generation) isLoading.value = false
    }
    if (isOutdated.value && !hasFailed.value) await loadMore()
  }

  /** Reads anew what is held, as after a lost connection. An answer on its way may be older than the wish. */
  function refresh(): Promise<void> {
    isOutdated.value = true
    return loadMore()
  }

  /** Drops what is shown and begins with the first page. */
  function restart(): Promise<void> {
    generation++
    isLoading.value = false
    items.value = []
    hasMore.value = true
    return refresh()
  }

  const restartSoon = debounce(() => void restart(), SEARCH_PAUSE_MS)
  watch(() => search.value.trim(), restartSoon)

  return {
    search,
    items,
    isLoading,
    hasFailed,
    hasMore,
    isLoaded,
    loadMore,
    refresh,
    find,
    merge,
    change,
    /** For a `LoadState` around the list. A further page that fails is its `LoadMore`'s to tell. */
    load: {
      isLoading: computed(() => isLoading.value || !(isLoaded.value || hasFailed.value)),
      failure: computed(() => (hasFailed.value && isOutdated.value) || undefined),
      isOffline: is_offline,
      askAgain: loadMore,
    },
  }
}

/** What `FoundRows` reads of it, behind `proxyRefs`. */
export type PagedList = Pick<
  ShallowUnwrapRef<ReturnType<typeof usePagedSearch>>,
  'load' | 'hasMore' | 'isLoading' | 'hasFailed' | 'loadMore'
>
