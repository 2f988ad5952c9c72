import { computed, getCurrentScope, onScopeDispose, ref, shallowRef } from 'vue'
import { ajax, type StoredPlace } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { unlessRefused } from '@/core/http/refusals'
import { isSame } from '@/lib/collections/keepSame'
import { detached } from '@/lib/detached'
import type { WireNumber } from '@/lib/wire'
import { within } from '@/lib/within'
import { upToDate } from '@/shell/items/itemChanges'
import { leadsOn, outdatedPages, pagesAround, withRenewed, type Page, type PageAnswer } from './pages'

export interface ListRequest {
  url: string
  query: Record<string, unknown>
}

export interface PagedSource<Item, Answer> {
  /** Asked at every reload; the further pages repeat it with `first`. */
  request: () => ListRequest
  /** The entries in an answer. An answer without any list is a failed load. */
  entries: (answer: Answer) => Item[] | null | undefined
  /** Whether the list shows an entry that has just come. By itself, it shows all. */
  holds?: (item: Item) => boolean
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

interface ShownEntry<Item> {
  item: Item
  original: Item
  listPos: WireNumber | undefined
}

/** A request may never end, and must not hold up those that the member asks for next. */
const LONGEST_TURN_MS = 10_000

/** A server list that arrives in pages, one request at a time. */
export function usePagedList<Item, Answer extends PageAnswer>(source: PagedSource<Item, Answer>) {
  const pages = shallowRef<Page<Item, Answer>[]>([])
  const loading = ref<'reload' | 'more' | null>(null)
  const failed = ref<'reload' | 'more' | null>(null)
  const isFromStore = computed(() => pages.value[0]?.isStored ?? false)
  const isExtended = ref(false)
  const isFromBackground = ref(false)

  let request: ListRequest | undefined
  /** Where the first page is kept. */
  let place: StoredPlace | undefined
  let running: Promise<unknown> | undefined
  /** Rises with every reload and refresh; answers to older requests are dropped. */
  let generation = 0
  /** The entries in sight whose pages are still to be read anew. */
  let inSight: ReadonlySet<string> = new Set()
  if (getCurrentScope()) onScopeDispose(() => generation++)

  /** By key, the entries as they are by now. What is unchanged stays the same object, and is not drawn anew. */
  const shown = computed((before?: Map<string, ShownEntry<Item>>) => {
    const entries = new Map<string, ShownEntry<Item>>()
    for (const { first: listPos, askedAt, entries: sent, leftOut } of pages.value) {
      for (const original of sent) {
        const key = source.keyOf(original)
        const item = source.itemOf ? upToDate(original, askedAt, source.itemOf(original)) : original
        if (!item || entries.has(key) || leftOut.has(original)) continue
        const known = before?.get(key)?.item
        entries.set(key, { item: known && isSame(known, item) ? known : item, original, listPos })
      }
    }
    return entries
  })

  const outdated = () => outdatedPages(pages.value, generation)
  /** Where a list ends is not known until its last page has been read anew. */
  const hasMore = computed(() =>
    pages.value.slice(-1).some((last) => leadsOn(last, isExtended.value) || outdated().includes(last)),
  )

  const bodyOf = ({ query }: ListRequest, first: WireNumber | undefined) =>
    first === undefined ? query : { ...query, first }

  const isHidden = (entry: Item) => source.holds?.(entry) === false

  function entriesIn(answer: Answer, { url }: ListRequest) {
    const entries = source.entries(ensureNotRefused(answer))
    if (!entries) throw new Error(`${url} sent no list`)
    return { answer, entries, leftOut: new Set(entries.filter(isHidden)) }
  }

  /** Passes over what is stored, and replaces it. */
  async function readFresh(
    from: ListRequest,
    first: WireNumber | undefined,
    place?: StoredPlace,
  ): Promise<Page<Item, Answer>> {
    const [own, askedAt] = [generation, Date.now()]
    const request = ajax<Answer>(from.url, { place })
    const body = bodyOf(from, first)
    const answer = await (place ? request.repostc(body) : request.post(body))
    return {
      ...entriesIn(answer, from),
      first,
      after: first,
      askedAt,
      isStored: false,
      generation: own,
    }
  }

  /** The page with which the list begins. Where nothing is left from its place on, that is the first one. */
  async function readStart(from: ListRequest, first: WireNumber | undefined): Promise<Page<Item, Answer>> {
    const page = await readFresh(from, first, place)
    return first === undefined || page.entries.length ? page : readFresh(from, undefined, place)
  }

  /** The same for a list on show. Whatever has left it above a remembered page has moved that up, and it is followed there. */
  async function readStartAnew(from: ListRequest): Promise<Page<Item, Answer>> {
    const first = pages.value[0]?.first
    const page = await readStart(from, first)
    const held = pages.value.flatMap(({ entries }) => entries.map(source.keyOf))
    const [top] = page.entries
    const moved = top ? held.indexOf(source.keyOf(top)) : 0
    if (!(Number(first) > 0) || moved < 1) return page
    const followed = await readFresh(from, Math.max(0, Number(first) - moved) || undefined, place)
    return followed.entries.some((entry) => held.includes(source.keyOf(entry))) ? followed : page
  }

  /**
   * The page that follows those `above`. Whatever has left the list since has moved the rest up, and what follows may now stand before
   * their end. So the page has to begin with an entry that they have, and is looked for further back until it does. Nothing if only a
   * refresh can tell where it belongs.
   */
  async function readOn(
    from: ListRequest,
    above: readonly Page<Item, Answer>[],
  ): Promise<Page<Item, Answer> | undefined> {
    const own = generation
    const held = new Set(above.flatMap(({ entries }) => entries.map(source.keyOf)))
    const isHeld = (entry: Item) => held.has(source.keyOf(entry))
    // Most listings count entries. The others refuse such a number, or their answer tells.
    const next = Number(above.at(-1)?.answer.next)
    const lastHeld = next > 1 ? [next - 1] : []
    for (const first of [...lastHeld, ...above.map((page) => page.first).reverse()]) {
      const page = await unlessRefused(readFresh(from, first))
      if (own !== generation) return undefined
      if (!page) continue
      const isWholeStart = first === undefined && !page.entries.some(isHeld)
      if (!isWholeStart && !page.entries.slice(0, 1).some(isHeld)) continue
      const entries = page.entries.filter((entry) => !isHeld(entry))
      const isEnough = entries.length || !leadsOn(page, false)
      return isEnough ? { ...page, entries } : readFresh(from, page.answer.next ?? undefined)
    }
    return undefined
  }

  /** Shows these pages, of which one has just come. */
  function show(all: Page<Item, Answer>[], fresh: Page<Item, Answer>, from: ListRequest): void {
    pages.value = all
    request = from
    isExtended.value = false
    source.onSuccess?.(fresh.answer)
  }

  /** Settles with the first answer, which is mostly the stored one. The fresh one then takes its place. */
  function readStoredFirst(own: number, from: ListRequest, first: WireNumber | undefined): Promise<void> {
    // An empty list is believed only when the server says so now.
    const isWorthShowing = (answer: Answer) =>
      Boolean(source.entries(answer)?.some((entry) => !isHidden(entry)))
    return new Promise<void>((resolve, reject) => {
      detached(() => {
        const request = ajax<Answer>(from.url, { place: place && { ...place, isWorthShowing } })
        const answers = request.postc(bodyOf(from, first))
        void answers
          .map((answer) => {
            if (own !== generation) return
            const [askedAt, isStored] = [answers.askedAt(), answers.isProvisional()]
            const page = { ...entriesIn(answer, from), first, askedAt, isStored, generation }
            show([page], page, from)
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

  async function track(
    kind: 'reload' | 'more',
    work: () => Promise<void>,
    failure: 'reload' | 'more' = kind,
  ): Promise<void> {
    const own = generation
    loading.value = kind
    if (kind === 'more') failed.value = null
    const result = running ? within(LONGEST_TURN_MS, running).then(work) : work()
    const settled = result.catch(() => undefined)
    running = settled
    try {
      await result
    } catch (error) {
      if (own !== generation) return
      failed.value = failure
      throw error
    } finally {
      if (running === settled) running = undefined
      if (own === generation) loading.value = null
    }
  }

  function replace(held: Page<Item, Answer>, fresh: Page<Item, Answer>, from: ListRequest): void {
    const all = withRenewed(pages.value, held, fresh, {
      isExtended: isExtended.value,
      keyOf: source.keyOf,
      shownOf: (entry) => shown.value.get(source.keyOf(entry))?.item,
    })
    show(all, fresh, from)
  }

  /** Reads the uppermost page in sight that is out of date. */
  async function renewInSight(own: number, from: ListRequest): Promise<void> {
    const page = outdated().find(({ entries }) => entries.some((entry) => inSight.has(source.keyOf(entry))))
    if (!page) return
    const above = pages.value.slice(0, pages.value.indexOf(page))
    const last = above.at(-1)
    const after = last?.answer.next
    // The page above, out of sight, may be out of date as well, and no longer tell where this one begins.
    const joined = last && outdated().includes(last) ? await readOn(from, above) : undefined
    if (own !== generation) return
    const fresh = joined ?? (await readFresh(from, after ?? undefined))
    if (own !== generation) return
    inSight = new Set()
    replace(page, { ...fresh, after }, from)
  }

  /** Runs once a running request has ended, either way. Rejects if it fails, unless a newer reload has taken over. */
  function reload({ first, discard, useStore, place: newPlace }: ReloadOptions = {}): Promise<void> {
    const own = ++generation
    isFromBackground.value = false
    failed.value = null
    if (discard) pages.value = []
    return track('reload', async () => {
      if (own !== generation) return
      place = newPlace
      const from = source.request()
      if (useStore) return readStoredFirst(own, from, first)
      const page = await readStart(from, first)
      if (own === generation) show([page], page, from)
    })
  }

  /**
   * Brings the list up to date where it stands: the first page held at once, and the others as they come into sight (`renew`).
   * Rejects if it fails, unless a newer reload has taken over. In the `background` the member has not asked for it.
   */
  function refresh({ background = false } = {}): Promise<void> {
    const own = ++generation
    isFromBackground.value = background
    return track('reload', async () => {
      if (own !== generation) return
      const from = source.request()
      const [held] = pages.value
      const page = await readStartAnew(from)
      if (own !== generation) return
      // Until then it stays on show: whoever has been told need not be told again with each try.
      failed.value = null
      if (held && !held.isStored) replace(held, page, from)
      else show([page], page, from)
      // What has failed before, or was cut short.
      await renewInSight(own, from)
    })
  }

  /** To be told which of the `outdatedKeys` are in sight. */
  async function renew(keys: readonly string[]): Promise<void> {
    const [own, from] = [generation, request]
    if (loading.value || failed.value === 'reload' || !from) return
    inSight = new Set(keys)
    await track('more', () => renewInSight(own, from), 'reload').catch(() => undefined)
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
    let page: Page<Item, Answer> | undefined
    await track('more', async () => {
      page = await readOn(from, pages.value)
      if (page && own === generation) show([...pages.value, { ...page, after: next }], page, from)
    }).catch(() => undefined)
    if (!page && own === generation && !failed.value) await refresh().catch(() => undefined)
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
    /** What was read last came without the member asking for it, and so does not count as read. */
    isFromBackground: computed(() => isFromBackground.value),
    reload,
    refresh,
    /** The entries whose pages are to be read anew once they come into sight. */
    outdatedKeys: () => new Set(outdated().flatMap(({ entries }) => entries.map(source.keyOf))),
    renew,
    loadMore,

    /** Goes on past the last page with what `request` gives now, such as a longer period. */
    extend: (): Promise<void> => {
      request = source.request()
      isExtended.value = true
      // Where the server has named no following page, the longer list starts over.
      const goesOn = pages.value.at(-1)?.answer.next != null && !isFromStore.value
      return goesOn ? loadMore() : reload().catch(() => undefined)
    },

    /** Where the first page held begins; nothing for the start of the list. */
    start: computed(() => pages.value[0]?.first),
    pagesAround: (key: string) => pagesAround(pages.value, (entry) => source.keyOf(entry) === key),
    /** Shows pages that were held before. They are out of date, so `refresh` them. */
    restore(held: Page<Item, Answer>[], itsPlace?: StoredPlace): void {
      pages.value = held.map((page) => ({ ...page, generation: 0 }))
      request = source.request()
      place = itsPlace
    },
    /** The entry's own key or, once it has gone, that of the one that now stands in its place, or before it. */
    nearest(key: string): string {
      const keys = pages.value.flatMap(({ entries }) => entries.map(source.keyOf))
      const index = keys.indexOf(key)
      const isShown = (other: string) => shown.value.has(other)
      return (
        (index >= 0 && (keys.slice(index).find(isShown) ?? keys.slice(0, index).findLast(isShown))) || key
      )
    },

    /** The start of the page that brought the entry; nothing for the first page. */
    listPosOf: (key: string) => shown.value.get(key)?.listPos,
    /** The entry as the server's list had it. */
    originalOf: (entry: Item): Item => shown.value.get(source.keyOf(entry))?.original ?? entry,
  }
}
