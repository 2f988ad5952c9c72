import { toFlag, type WireFlag, type WireNumber } from '@/lib/wire'

export interface PageAnswer {
  success?: boolean
  /** The `first` of the following page. */
  next?: WireNumber | null
  showMore?: WireFlag
}

/** A page as the server has sent it. */
export interface Page<Item, Answer> {
  first: WireNumber | undefined
  /** The answer that it joins on to. Once the page above has another one, nobody knows whether it still does. */
  after?: Answer
  entries: Item[]
  /** Those that the list does not show. They tell all the same how one page follows the other. */
  leftOut: ReadonlySet<Item>
  answer: Answer
  /** When the server was asked for it. What has happened to an entry since is newer. */
  askedAt: number
  /** The phone has kept it, and the server's answer is still to come or has failed. */
  isStored: boolean
  /** It was read before the list was last refreshed. */
  isOld?: boolean
}

/** Whether another page follows this one. An extended list goes on past what the server calls its end. */
export function leadsOn<Item>(
  { first, answer: { next, showMore } }: Pick<Page<Item, PageAnswer>, 'first' | 'answer'>,
  isExtended: boolean,
): boolean {
  if (next == null) return false
  // A page that names itself as the next one would be asked for without end.
  return isExtended || (toFlag(showMore ?? true) && next !== first)
}

const isOutdated = <Item>(page: Page<Item, PageAnswer>, above: Page<Item, PageAnswer>) =>
  page.isOld || page.after !== above.answer

/** The page that has the entry, and those around it; the first one for an entry that none of them has. */
export function pagesAround<Item, Answer>(
  pages: Page<Item, Answer>[],
  isIt: (entry: Item) => boolean,
): Page<Item, Answer>[] {
  const index = pages.findIndex(({ entries }) => entries.some(isIt))
  return pages.slice(Math.max(0, index - 1), Math.max(0, index) + 2)
}

/** The pages from before the last refresh, and those that no longer begin where the one above them ends. */
export function outdatedPages<Item, Answer extends PageAnswer>(
  pages: Page<Item, Answer>[],
): Page<Item, Answer>[] {
  return pages.filter((page, index) => {
    const above = pages[index - 1]
    return above && isOutdated(page, above)
  })
}

/**
 * Puts a page that was read anew in the place of the one held. What new entries have pushed off its end stays on show until
 * the next page is read, and the view stays with it.
 */
export function withRenewed<Item, Answer extends PageAnswer>(
  pages: Page<Item, Answer>[],
  held: Page<Item, Answer>,
  fresh: Page<Item, Answer>,
  {
    isExtended,
    keyOf,
    shownOf,
  }: {
    isExtended: boolean
    keyOf: (entry: Item) => string
    /** The entry as it is by now. */
    shownOf: (entry: Item) => Item | undefined
  },
): Page<Item, Answer>[] {
  const index = pages.indexOf(held)
  const above = pages.slice(0, index)
  if (!leadsOn(fresh, isExtended)) return [...above, fresh]

  const there = new Set(fresh.entries.map(keyOf))
  const isThere = (entry: Item) => there.has(keyOf(entry))
  const unread = { ...held, first: fresh.answer.next ?? undefined, entries: [], isOld: true }
  const [next = unread, ...others] = pages.slice(index + 1)
  const haveOthersMovedUp = [next, ...others].some(({ entries }) => entries.some(isThere))
  const isPushing = isOutdated(next, fresh) && !haveOthersMovedUp
  const pushed = isPushing ? held.entries.slice(held.entries.findLastIndex(isThere) + 1) : []
  // An entry belongs to the uppermost page that has it: in sight there, it would have the others read anew as well.
  const isAbove = new Set([...above, fresh].flatMap(({ entries }) => entries.map(keyOf)))
  const below = [
    { ...next, entries: [...pushed.flatMap((entry) => shownOf(entry) ?? []), ...next.entries] },
    ...others,
  ]
    .map((page) => ({ ...page, entries: page.entries.filter((entry) => !isAbove.has(keyOf(entry))) }))
    // What shows nothing would never come into sight. Its place is read with the page that follows.
    .filter(({ entries }) => entries.some(shownOf))
  return [...above, fresh, ...below]
}
