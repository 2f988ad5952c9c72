import { computed, getCurrentScope, onScopeDispose, ref, shallowRef } from 'vue'
import { ajax, type StoredPlace } from '@/core/http/ajax'
import { isRefusal } from '@/core/http/answers'
import { keepSame } from '@/lib/collections/keepSame'
import { detached } from '@/lib/detached'
import { toFlag, type WireFlag, type WireNumber } from '@/lib/wire'

export interface PageAnswer {
  success?: boolean
  /** The `first` of the following page. */
  next?: WireNumber | null
  showMore?: WireFlag
}

export interface ListRequest {
  url: string
  query: Record<string, unknown>
}

export interface PagedSource<Item, Answer> {
  /** Asked at every reload; the further pages repeat it with `first`. */
  request: () => ListRequest
  /** The entries in an answer. An answer without any list is a failed load. */
  entries: (answer: Answer) => Item[] | null | undefined
  /** Keeps an entry that slid onto the following page from showing twice. */
  keyOf: (item: Item) => string
  /** Called with every answer that is shown, stored and fresh. */
  onSuccess?: (answer: Answer) => void
  /** Called when the fresh answer fails to follow a stored one, which then stays. */
  onMistake?: (error: unknown) => unknown
}

export interface ReloadOptions {
  /** Starts at this page instead of the first. */
  first?: WireNumber
  /** Shows the stored answer until the fresh one is there. */
  useStore?: boolean
  /** Where the answer is kept. Without it, one that is read with `useStore` has a place for itself. */
  place?: StoredPlace
  /** The entries shown belong to other filters and must go at once. */
  discard?: boolean
}

interface Page<Item, Answer> {
  first: WireNumber | undefined
  entries: Item[]
  answer: Answer
}

/** A server list that arrives in pages, one request at a time. */
export function usePagedList<Item, Answer extends PageAnswer>(source: PagedSource<Item, Answer>) {
  const pages = shallowRef<Page<Item, Answer>[]>([])
  const loading = ref<'reload' | 'more' | null>(null)
  const failed = ref<'reload' | 'more' | null>(null)
  const isFromStore = ref(false)
  const isExtended = ref(false)
  /** By key, what the server's list had in the place of a replacement. */
  const originals = new Map<string, Item>()

  let request: ListRequest | undefined
  let running: Promise<unknown> | undefined
  /** Rises with every reload; answers to older requests are dropped. */
  let generation = 0
  if (getCurrentScope()) onScopeDispose(() => generation++)

  const byKey = computed(() => {
    const entries = new Map<string, { item: Item; listPos: WireNumber | undefined }>()
    for (const page of pages.value) {
      for (const item of page.entries) {
        const key = source.keyOf(item)
        if (!entries.has(key)) entries.set(key, { item, listPos: page.first })
      }
    }
    return entries
  })

  /** Whether another page follows this one. */
  function leadsOn({ first, answer: { next, showMore } }: Page<Item, Answer>): boolean {
    if (next == null) return false
    // A page that names itself as the next one would be asked for without end.
    return isExtended.value || (toFlag(showMore ?? true) && next !== first)
  }
  const hasMore = computed(() => pages.value.slice(-1).some(leadsOn))

  const bodyOf = ({ query }: ListRequest, first: WireNumber | undefined) =>
    first === undefined ? query : { ...query, first }

  /** Passes over what is stored, and replaces it. */
  function readFresh(from: ListRequest, first: WireNumber | undefined, place?: StoredPlace): Promise<Answer> {
    const request = ajax<Answer>(from.url, { place })
    return place ? request.repostc(bodyOf(from, first)) : request.post(bodyOf(from, first))
  }

  function entriesIn(answer: Answer, { url }: ListRequest): Item[] {
    const entries = isRefusal(answer) ? undefined : source.entries(answer)
    if (!entries) throw new Error(`${url} sent no list`)
    return entries
  }

  /** Settles with the first answer. A fresh answer that follows a stored one replaces its own page only. */
  function fetchPage(
    from: ListRequest,
    index: number,
    first: WireNumber | undefined,
    { useStore, place }: Pick<ReloadOptions, 'useStore' | 'place'> = {},
  ): Promise<void> {
    const own = generation
    let isFirstAnswer = true
    let isStored = false

    function show(answer: Answer): void {
      if (own !== generation) return
      const entries = keepSame(entriesIn(answer, from), pages.value[index]?.entries ?? [], source.keyOf)
      for (const entry of entries) originals.delete(source.keyOf(entry))
      const page = { first, entries, answer }
      pages.value = isFirstAnswer
        ? [...pages.value.slice(0, index), page]
        : pages.value.map((held, position) => (position === index ? page : held))
      if (isFirstAnswer) isExtended.value = false
      if (!isFirstAnswer && failed.value === 'reload') failed.value = null
      isFirstAnswer = false
      if (index === 0) isFromStore.value = isStored
      isStored = false
      request = from
      source.onSuccess?.(answer)
    }

    if (!useStore) return readFresh(from, first, place).then(show)

    function failAfterStored(error: unknown): void {
      if (own !== generation) return
      failed.value = 'reload'
      source.onMistake?.(error)
    }
    return new Promise<void>((resolve, reject) => {
      // An empty list is believed only when the server says so now.
      const isWorthShowing = (answer: Answer) => (isStored = Boolean(source.entries(answer)?.length))
      const request = ajax<Answer>(from.url, { place: place && { ...place, isWorthShowing } })
      detached(
        () =>
          void request.postc(bodyOf(from, first)).map(show).mistake(failAfterStored).then(resolve, reject),
      )
    })
  }

  async function track(kind: 'reload' | 'more', work: () => Promise<void>): Promise<void> {
    const own = generation
    loading.value = kind
    failed.value = null
    const result = running ? running.then(work) : work()
    const settled = result.catch(() => undefined)
    running = settled
    try {
      await result
    } catch (error) {
      if (own !== generation) return
      failed.value = kind
      throw error
    } finally {
      if (running === settled) running = undefined
      if (own === generation) loading.value = null
    }
  }

  /** Runs once a running request has ended, either way. Rejects if it fails, unless a newer reload has taken over. */
  function reload({ first, discard = false, ...store }: ReloadOptions = {}): Promise<void> {
    const own = ++generation
    if (discard) pages.value = []
    return track('reload', async () => {
      if (own === generation) await fetchPage(source.request(), 0, first, store)
    })
  }

  /** Reads the pages held once more, and puts them in the place of the old ones together. */
  async function readHeld(own: number, place?: StoredPlace): Promise<void> {
    const held = pages.value
    const shown = held.flatMap(({ entries }) => entries)
    const from = source.request()
    const fresh: Page<Item, Answer>[] = []
    let first = held[0]?.first
    do {
      const answer = await readFresh(from, first, fresh.length ? undefined : place)
      fresh.push({ first, answer, entries: keepSame(entriesIn(answer, from), shown, source.keyOf) })
      if (own !== generation) return
      first = answer.next ?? undefined
    } while (fresh.length < held.length && fresh.slice(-1).some(leadsOn))

    // What the member has done meanwhile may be newer than the answers.
    if (pages.value !== held) return readHeld(own, place)
    originals.clear()
    pages.value = fresh
    isFromStore.value = false
    request = from
    for (const { answer } of fresh) source.onSuccess?.(answer)
  }

  /**
   * Brings the list up to date where it stands, however far the member has scrolled. Rejects if it fails, unless a newer
   * reload has taken over.
   */
  function refresh(place?: StoredPlace): Promise<void> {
    const own = ++generation
    return track('reload', async () => {
      if (own === generation) await readHeld(own, place)
    })
  }

  /** Appends the next page. A failure shows in `failed`. */
  async function loadMore(): Promise<void> {
    const from = request
    const next = pages.value.at(-1)?.answer.next
    if (loading.value || !hasMore.value || !from || next == null) return
    await track('more', () => fetchPage(from, pages.value.length, next)).catch(() => undefined)
  }

  function editEntries(edit: (entries: Item[]) => Item[]): void {
    pages.value = pages.value.map((page) => ({ ...page, entries: edit(page.entries) }))
  }

  const originalOf = (entry: Item): Item => originals.get(source.keyOf(entry)) ?? entry

  return {
    items: computed(() => [...byKey.value.values()].map(({ item }) => item)),
    /** For what the answers carry beside the entries. */
    answers: computed(() => pages.value.map((page) => page.answer)),
    isLoaded: computed(() => pages.value.length > 0),
    loading: computed(() => loading.value),
    failed: computed(() => failed.value),
    hasMore,
    /** The first page is what the phone has kept, and the server's answer is still to come or has failed. */
    isFromStore: computed(() => isFromStore.value),
    reload,
    refresh,
    loadMore,

    /** Goes on past the last page with what `request` gives now, such as a longer period. */
    extend: (): Promise<void> => {
      request = source.request()
      isExtended.value = true
      // Where the server has named no following page, the longer list starts over.
      return pages.value.at(-1)?.answer.next == null ? reload().catch(() => undefined) : loadMore()
    },

    find: (key: string) => byKey.value.get(key)?.item,
    /** The start of the page that brought the entry; nothing for the first page. */
    listPosOf: (key: string) => byKey.value.get(key)?.listPos,
    replace: (key: string, item: Item) =>
      editEntries((entries) =>
        entries.map((entry) => {
          if (source.keyOf(entry) !== key) return entry
          originals.set(key, originalOf(entry))
          return item
        }),
      ),
    originalOf,
    remove: (key: string) => editEntries((entries) => entries.filter((entry) => source.keyOf(entry) !== key)),
  }
}
