import { ajax, type StoredPlace } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { isLackOfNetwork, unlessRefused } from '@/core/http/refusals'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import type { WireNumber } from '@/lib/wire'
import { leadsOn, type Page, type PageAnswer } from './pages'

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

/** Reads the pages of a list from the server, each so that it joins on to those that the list has. */
export function pageReader<Item, Answer extends PageAnswer>(
  { entries: entriesOf, holds, keyOf }: PagedSource<Item, Answer>,
  { url, query }: ListRequest,
) {
  type Pages = readonly Page<Item, Answer>[]
  const keysIn = (pages: Pages) => pages.flatMap(({ entries }) => entries.map(keyOf))
  const isLeftOut = (entry: Item) => holds?.(entry) === false
  const bodyFor = (first: WireNumber | undefined) => (first === undefined ? query : { ...query, first })

  function toPage(
    answer: Answer,
    { first, ...request }: Pick<Page<Item, Answer>, 'first' | 'askedAt' | 'isStored'>,
  ): Page<Item, Answer> {
    const entries = entriesOf(ensureNotRefused(answer))
    if (!entries) throw new Error(`${url} sent no list`)
    return { answer, entries, leftOut: new Set(entries.filter(isLeftOut)), first, ...request }
  }

  /** Passes over what is stored at that `place`, and replaces it. */
  async function read(first: WireNumber | undefined, place?: StoredPlace): Promise<Page<Item, Answer>> {
    const askedAt = Date.now()
    const request = ajax<Answer>(url, { place })
    const answer = await (place ? request.repostc(bodyFor(first)) : request.post(bodyFor(first)))
    return toPage(answer, { first, askedAt, isStored: false })
  }

  /** The stored page, if there is one, and then the fresh one. */
  function readStoredFirst(
    first: WireNumber | undefined,
    place?: StoredPlace,
  ): UpdatingPromise<Page<Item, Answer>> {
    // An empty list is believed only when the server says so now.
    const isWorthShowing = (answer: Answer) => entriesOf(answer)?.some((entry) => !isLeftOut(entry)) ?? false
    const answers = ajax<Answer>(url, { place: place && { ...place, isWorthShowing } }).postc(bodyFor(first))
    return answers.map((answer) =>
      toPage(answer, { first, askedAt: answers.askedAt(), isStored: answers.isProvisional() }),
    )
  }

  /** The page with which the list begins. Where nothing is left from its place on, that is the first one. */
  async function readStart(first: WireNumber | undefined, place?: StoredPlace): Promise<Page<Item, Answer>> {
    const page = await read(first, place)
    return first === undefined || page.entries.length ? page : read(undefined, place)
  }

  /** The same for a list on show. Whatever has left it above a remembered page has moved that up, and it is followed there. */
  async function readStartAnew(pages: Pages, place?: StoredPlace): Promise<Page<Item, Answer>> {
    const first = pages[0]?.first
    const page = await readStart(first, place)
    const held = keysIn(pages)
    const [top] = page.entries
    const moved = top ? held.indexOf(keyOf(top)) : 0
    if (!(Number(first) > 0) || moved < 1) return page
    const followed = await read(Math.max(0, Number(first) - moved) || undefined, place).catch(
      (failure: unknown) => {
        // Without what has moved up, the rows on show would go.
        if (isLackOfNetwork(failure)) throw failure
        return page
      },
    )
    return followed.entries.some((entry) => held.includes(keyOf(entry))) ? followed : page
  }

  /**
   * The page that follows those `above`. Whatever has left the list since has moved the rest up, and what follows may now stand before
   * their end. So the page has to begin with an entry that they have, and is looked for further back until it does. Nothing if only a
   * refresh can tell where it belongs, or if nobody waits for it any more.
   */
  async function readOn(above: Pages, isOver: () => boolean): Promise<Page<Item, Answer> | undefined> {
    const held = new Set(keysIn(above))
    const isHeld = (entry: Item) => held.has(keyOf(entry))
    // Most listings count entries. The others may refuse such a number, or fail. After that come those that the server has named.
    const next = Number(above.at(-1)?.answer.next)
    const lastHeld = next > 1 ? [next - 1] : []
    for (const first of [...lastHeld, ...above.map((page) => page.first).reverse()]) {
      const reading = read(first)
      const page = await (first === next - 1 ? reading.catch(() => undefined) : unlessRefused(reading))
      if (isOver()) return undefined
      if (!page) continue
      const isWholeStart = first === undefined && !page.entries.some(isHeld)
      if (!isWholeStart && !page.entries.slice(0, 1).some(isHeld)) continue
      const entries = page.entries.filter((entry) => !isHeld(entry))
      const isEnough = entries.length || !leadsOn(page, false)
      return isEnough ? { ...page, entries } : read(page.answer.next ?? undefined)
    }
    return undefined
  }

  return { read, readStoredFirst, readStart, readStartAnew, readOn }
}
