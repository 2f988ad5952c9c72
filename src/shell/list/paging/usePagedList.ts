import { computed, getCurrentScope, onScopeDispose, ref, shallowRef } from 'vue'
import type { StoredPlace } from '@/core/http/ajax'
import { detached } from '@/lib/detached'
import type { WireNumber } from '@/lib/wire'
import { pageReader, type ListRequest, type PagedSource } from './pageReader'
import { leadsOn, outdatedPages, pagesAround, withRenewed, type Page, type PageAnswer } from './pages'
import { useShownEntries } from './useShownEntries'
import { useTurns } from './useTurns'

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

/** A server list that arrives in pages, one request at a time. */
export function usePagedList<Item, Answer extends PageAnswer>(source: PagedSource<Item, Answer>) {
  const pages = shallowRef<Page<Item, Answer>[]>([])
  const { items, shownOf, originalOf, listPosOf, nearest } = useShownEntries(pages, source)
  const { loading, failed, takeOver, take } = useTurns()
  const isFromStore = computed(() => pages.value[0]?.isStored ?? false)
  const isExtended = ref(false)
  const isFromBackground = ref(false)

  /** What the pages on show were asked for with. */
  let request: ListRequest | undefined
  /** Where the first page is kept. */
  let place: StoredPlace | undefined
  /** What the latest `reload` has asked for. */
  let wanted: string | undefined
  if (getCurrentScope()) onScopeDispose(() => (wanted = undefined))
  /** The entries in sight whose pages are still to be read anew. */
  let inSight: ReadonlySet<string> = new Set()

  const outdated = () => outdatedPages(pages.value)
  const keysIn = (some: Page<Item, Answer>[]) => some.flatMap(({ entries }) => entries.map(source.keyOf))
  const toOld = (page: Page<Item, Answer>) => ({ ...page, isOld: true })
  /** Where a list ends is not known until its last page has been read anew. */
  const hasMore = computed(() =>
    pages.value.slice(-1).some((last) => leadsOn(last, isExtended.value) || outdated().includes(last)),
  )

  /** Shows these pages, of which one has just come. */
  function show(all: Page<Item, Answer>[], fresh: Page<Item, Answer>, from: ListRequest): void {
    pages.value = all
    request = from
    isExtended.value = false
    source.onSuccess?.(fresh.answer)
  }

  function replace(held: Page<Item, Answer>, fresh: Page<Item, Answer>, from: ListRequest): void {
    const options = { isExtended: isExtended.value, keyOf: source.keyOf, shownOf }
    show(withRenewed(pages.value, held, fresh, options), fresh, from)
  }

  /** Settles with the first answer, which is mostly the stored one. The fresh one then takes its place. */
  function showStoredFirst(
    from: ListRequest,
    first: WireNumber | undefined,
    isOver: () => boolean,
    isLate: () => boolean,
  ): Promise<void> {
    return new Promise<void>((resolve, reject) => {
      detached(() => {
        void pageReader(source, from)
          .readStoredFirst(first, place)
          .map((page) => {
            if (isLate()) return
            show([page], page, from)
            if (!page.isStored) failed.value = null
          })
          .mistake((error) => {
            if (isOver()) return
            failed.value = 'reload'
            source.onMistake?.(error)
          })
          .then(resolve, reject)
      })
    })
  }

  /** Reads the uppermost page in sight that is out of date. */
  async function renewInSight(from: ListRequest, isOver: () => boolean): Promise<void> {
    const page = outdated().find((old) => keysIn([old]).some((key) => inSight.has(key)))
    if (!page) return
    const reader = pageReader(source, from)
    const above = pages.value.slice(0, pages.value.indexOf(page))
    const last = above.at(-1)
    // What has left the list since the page above was read has moved the beginning of this one up there.
    const joined = last && (await reader.readOn(above, isOver))
    if (isOver()) return
    const fresh = joined ?? (await reader.read(last?.answer.next ?? undefined))
    if (isOver()) return
    inSight = new Set()
    replace(page, { ...fresh, after: last?.answer }, from)
  }

  /**
   * Runs once a running request has ended, either way. Rejects if it fails, unless a newer reload has taken
   * over. If that asks for the same, and nothing is on show yet, the first answer counts.
   */
  function reload({ first, discard, useStore, place: newPlace }: ReloadOptions = {}): Promise<void> {
    const own = JSON.stringify([source.request(), first])
    if (discard) pages.value = []
    const isAgain = own === wanted && !pages.value.length
    wanted = own
    takeOver()
    isFromBackground.value = false
    failed.value = null
    return take('reload', async (isOver) => {
      place = newPlace
      const from = source.request()
      const isLate = () => isOver() && (own !== wanted || pages.value.length > 0)
      if (isAgain && pages.value[0]?.isStored === false) return
      if (useStore) return showStoredFirst(from, first, isOver, isLate)
      const page = await pageReader(source, from).readStart(first, place)
      if (!isLate()) show([page], page, from)
    })
  }

  /**
   * Brings the list up to date where it stands: the first page held at once, and the others as they come into sight (`renew`).
   * Rejects if it fails, unless a newer reload has taken over. In the `background` the member has not asked for it.
   */
  function refresh({ background = false } = {}): Promise<void> {
    takeOver()
    isFromBackground.value = background
    return take('reload', async (isOver) => {
      const from = source.request()
      const page = await pageReader(source, from).readStartAnew(pages.value, place)
      if (isOver()) return
      // Until then it stays on show: whoever has been told need not be told again with each try.
      failed.value = null
      const [held, ...others] = pages.value
      if (held && !held.isStored) {
        pages.value = [held, ...others.map(toOld)]
        replace(held, page, from)
      } else show([page], page, from)
      // What has failed before, or was cut short.
      await renewInSight(from, isOver)
    })
  }

  /** To be told which of the `outdatedKeys` are in sight. */
  async function renew(keys: readonly string[]): Promise<void> {
    const from = request
    if (loading.value || failed.value === 'reload' || !from) return
    inSight = new Set(keys)
    await take('more', (isOver) => renewInSight(from, isOver), 'reload').catch(() => undefined)
  }

  /**
   * Appends the next page. A failure shows in `failed`. Nothing can follow a first page that is out of date, so that one is
   * read anew instead if that has failed.
   */
  async function loadMore(): Promise<void> {
    const from = request
    const last = pages.value.at(-1)
    if (loading.value || !hasMore.value || !from || last?.answer.next == null) return
    if (failed.value === 'reload') return refresh().catch(() => undefined)
    if (isFromStore.value) return
    let isCutOff: boolean | undefined
    await take('more', async (isOver) => {
      const page = await pageReader(source, from).readOn(pages.value, isOver)
      if (isOver()) return
      isCutOff = !page
      if (page) show([...pages.value, { ...page, after: last.answer }], page, from)
    }).catch(() => undefined)
    if (isCutOff) await refresh().catch(() => undefined)
  }

  return {
    items,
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
    outdatedKeys: () => new Set(keysIn(outdated())),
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
      pages.value = held.map(toOld)
      request = source.request()
      place = itsPlace
    },
    nearest,
    listPosOf,
    originalOf,
  }
}
