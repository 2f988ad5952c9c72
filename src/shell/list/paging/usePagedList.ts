import { computed, getCurrentScope, onScopeDispose, ref, shallowRef } from 'vue'
import { ajax, type StoredPlace } from '@/core/http/ajax'
import { isRefusal } from '@/core/http/answers'
import { isSame } from '@/lib/collections/keepSame'
import { detached } from '@/lib/detached'
import { toFlag, type WireFlag, type WireNumber } from '@/lib/wire'
import { upToDate } from '@/shell/items/itemChanges'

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
  /**
   * What an entry tells of, as `itemUpdated` and `itemRemoved` name it: mostly the entry itself. It changes and goes with
   * that. Without this, entries stay as the server has sent them.
   */
  itemOf?: (item: Item) => object | undefined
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

/** A page as the server has sent it. */
interface Page<Item, Answer> {
  first: WireNumber | undefined
  entries: Item[]
  answer: Answer
  /** When the server was asked for it. What has happened to an entry since is newer. */
  askedAt: number
  /** The phone has kept it, and the server's answer is still to come or has failed. */
  isStored: boolean
}

interface ShownEntry<Item> {
  item: Item
  original: Item
  listPos: WireNumber | undefined
}

/** A server list that arrives in pages, one request at a time. */
export function usePagedList<Item, Answer extends PageAnswer>(source: PagedSource<Item, Answer>) {
  const pages = shallowRef<Page<Item, Answer>[]>([])
  const loading = ref<'reload' | 'more' | null>(null)
  const failed = ref<'reload' | 'more' | null>(null)
  const isFromStore = computed(() => pages.value[0]?.isStored ?? false)
  const isExtended = ref(false)

  let request: ListRequest | undefined
  /** Where the first page is kept. */
  let place: StoredPlace | undefined
  let running: Promise<unknown> | undefined
  /** Rises with every reload; answers to older requests are dropped. */
  let generation = 0
  if (getCurrentScope()) onScopeDispose(() => generation++)

  /** By key, the entries as they are by now. What is unchanged stays the same object, and is not drawn anew. */
  const shown = computed((before?: Map<string, ShownEntry<Item>>) => {
    const entries = new Map<string, ShownEntry<Item>>()
    for (const { first: listPos, askedAt, entries: sent } of pages.value) {
      for (const original of sent) {
        const key = source.keyOf(original)
        const item = source.itemOf ? upToDate(original, askedAt, source.itemOf(original)) : original
        if (!item || entries.has(key)) continue
        const known = before?.get(key)?.item
        entries.set(key, { item: known && isSame(known, item) ? known : item, original, listPos })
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

  function entriesIn(answer: Answer, { url }: ListRequest): Item[] {
    const entries = isRefusal(answer) ? undefined : source.entries(answer)
    if (!entries) throw new Error(`${url} sent no list`)
    return entries
  }

  /** Passes over what is stored, and replaces it. */
  async function readFresh(
    from: ListRequest,
    first: WireNumber | undefined,
    place?: StoredPlace,
  ): Promise<Page<Item, Answer>> {
    const askedAt = Date.now()
    const request = ajax<Answer>(from.url, { place })
    const body = bodyOf(from, first)
    const answer = await (place ? request.repostc(body) : request.post(body))
    return { first, entries: entriesIn(answer, from), answer, askedAt, isStored: false }
  }

  /** Shows the pages that have come, below those in `before`. */
  function show(fresh: Page<Item, Answer>[], from: ListRequest, before: Page<Item, Answer>[] = []): void {
    pages.value = [...before, ...fresh]
    request = from
    isExtended.value = false
    for (const { answer } of fresh) source.onSuccess?.(answer)
  }

  /** Settles with the first answer, which is mostly the stored one. The fresh one then takes its place. */
  function readStoredFirst(own: number, from: ListRequest, first: WireNumber | undefined): Promise<void> {
    // An empty list is believed only when the server says so now.
    const isWorthShowing = (answer: Answer) => Boolean(source.entries(answer)?.length)
    return new Promise<void>((resolve, reject) => {
      detached(() => {
        const request = ajax<Answer>(from.url, { place: place && { ...place, isWorthShowing } })
        const answers = request.postc(bodyOf(from, first))
        void answers
          .map((answer) => {
            if (own !== generation) return
            const [askedAt, isStored] = [answers.askedAt(), answers.isProvisional()]
            show([{ first, entries: entriesIn(answer, from), answer, askedAt, isStored }], from)
            if (!isStored) failed.value = null
          })
          .mistake((error) => {
            if (own !== generation) return
            failed.value = 'reload'
            source.onMistake?.(error)
          })
          .then(resolve, reject)
      })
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

  /** Reads some pages from `first` on, and shows them together. */
  async function readPages(own: number, first: WireNumber | undefined, count: number): Promise<void> {
    const from = source.request()
    const fresh: Page<Item, Answer>[] = []
    do {
      const page = await readFresh(from, first, fresh.length ? undefined : place)
      if (own !== generation) return
      fresh.push(page)
      first = page.answer.next ?? undefined
    } while (fresh.length < count && fresh.slice(-1).some(leadsOn))
    show(fresh, from)
  }

  /** Runs once a running request has ended, either way. Rejects if it fails, unless a newer reload has taken over. */
  function reload({ first, discard, useStore, place: newPlace }: ReloadOptions = {}): Promise<void> {
    const own = ++generation
    if (discard) pages.value = []
    return track('reload', async () => {
      if (own !== generation) return
      place = newPlace
      await (useStore ? readStoredFirst(own, source.request(), first) : readPages(own, first, 1))
    })
  }

  /**
   * Brings the list up to date where it stands, however far the member has scrolled. Rejects if it fails, unless a newer
   * reload has taken over.
   */
  function refresh(): Promise<void> {
    const own = ++generation
    return track('reload', async () => {
      if (own === generation) await readPages(own, pages.value[0]?.first, pages.value.length)
    })
  }

  /**
   * Appends the next page. A failure shows in `failed`. Nothing can follow a first page that is out of date, so that one is
   * read anew instead if that has failed.
   */
  async function loadMore(): Promise<void> {
    const own = generation
    const from = request
    const next = pages.value.at(-1)?.answer.next
    if (loading.value || !hasMore.value || !from || next == null) return
    if (failed.value === 'reload') return refresh().catch(() => undefined)
    if (isFromStore.value) return
    await track('more', async () => {
      const page = await readFresh(from, next)
      if (own === generation) show([page], from, pages.value)
    }).catch(() => undefined)
  }

  return {
    items: computed(() => [...shown.value.values()].map(({ item }) => item)),
    /** For what the answers carry beside the entries. */
    answers: computed(() => pages.value.map((page) => page.answer)),
    isLoaded: computed(() => pages.value.length > 0),
    loading: computed(() => loading.value),
    failed: computed(() => failed.value),
    hasMore,
    isFromStore,
    reload,
    refresh,
    loadMore,

    /** Goes on past the last page with what `request` gives now, such as a longer period. */
    extend: (): Promise<void> => {
      request = source.request()
      isExtended.value = true
      // Where the server has named no following page, the longer list starts over.
      const goesOn = pages.value.at(-1)?.answer.next != null && !isFromStore.value
      return goesOn ? loadMore() : reload().catch(() => undefined)
    },

    /** The start of the page that brought the entry; nothing for the first page. */
    listPosOf: (key: string) => shown.value.get(key)?.listPos,
    /** The entry as the server's list had it. */
    originalOf: (entry: Item): Item => shown.value.get(source.keyOf(entry))?.original ?? entry,
  }
}
