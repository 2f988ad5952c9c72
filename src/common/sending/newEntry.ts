import { toNumber, type WireNumber } from '@/lib/wire'
import type { SentTry } from '@/ui/fields/openForms'
import type { SentEntry } from './askWhetherSent'

/** An entry as its list tells of it. */
interface ListedEntry<Found, Said extends object = object> extends SentEntry<Found> {
  /** Whether it may be what a form has sent that `said` this. Others may have moved it since. */
  isSame(said: Said): boolean
}

/** How a new entry is found after a lost answer. */
export interface NewEntry<Found, Said extends object = object> {
  /** What is made. Without a `newestID`, `knownEntries` counts it under this name. */
  kind?: string
  /** The highest ID that was there before, if that is known. */
  newestID?: number
  /**
   * Lists the member's entries where the first try went, by what that has `said`, back to `newestID`, and those newer than that which
   * others may have moved from there. Undefined where there is no such list. With `Infinity` it is asked for what is there already.
   */
  read(said: Said, newestID?: number): Promise<readonly ListedEntry<Found, Said>[] | undefined>
  /** Its field also takes the next entry. So the member is asked before other words replace those that have arrived. */
  takesNext?: boolean
}

/** For `newest`: nothing new is made, so it can simply be sent again. */
export const nothingNew = () => undefined

/** For what an item has only one of. A colleague's has another title. */
export const onlyEntry = <Found extends { ID: WireNumber; createTime?: number }>(
  read: () => Promise<Found | undefined>,
  titleOf: (saved: Found) => string,
): NewEntry<Found, { title: string }> => ({
  newestID: 0,
  async read() {
    const saved = await read()
    if (!saved) return []
    const title = titleOf(saved)
    const isSame = (said: { title: string }) => !said.title || said.title === title
    return [{ ID: toNumber(saved.ID), isSame, title, date: saved.createTime, saved }]
  },
})

const isWithin = (hours: number, { time: made }: SentEntry<unknown>, { time }: SentTry) =>
  !made || !time || Math.abs(made - time) < hours * 3600

/** Whether an entry may have come of that try. A phone's clock is hardly ever wrong by more than an hour. */
const isFrom = (tried: SentTry, entry: ListedEntry<unknown>) =>
  tried.said !== undefined && entry.isSame(tried.said) && isWithin(1, entry, tried)

/**
 * Tells which of the `entries` a try has made: each of the `news` may be that, and the `clear` one is. `isSure` if it says just that,
 * and none of the `others` does, which this phone has sent as well.
 */
export function findMade<Entry extends ListedEntry<unknown>>(
  tried: SentTry,
  entries: readonly Entry[] | undefined,
  others: readonly SentTry[],
) {
  const { newestID, draftID } = tried
  const isOwn = (entry: Entry) => isFrom(tried, entry)
  const isOfOthers = (entry: Entry) => others.some((other) => isFrom(other, entry))
  const isTaken = ({ ID }: Entry) => others.some(({ arrived }) => arrived?.ID === ID)
  // Without an ID to go by, the clock has to do.
  const isNew = (entry: Entry) => (newestID === undefined ? isWithin(24, entry, tried) : entry.ID > newestID)
  const news = entries?.filter(
    (entry) => isNew(entry) && !isTaken(entry) && (isOwn(entry) || !isOfOthers(entry)),
  )

  const alike = news?.filter(isOwn) ?? []
  // Each of those that have said the same may have made one of them. Whichever it gets, it changes to all that it says.
  const rivals = others.filter((other) => !other.arrived && alike.some((entry) => isFrom(other, entry)))
  const isClear = newestID !== undefined && alike.length <= rivals.length + 1
  const grown = entries?.find(({ ID }) => ID === draftID)
  const clear = grown ?? (isClear ? alike[0] : undefined)
  const isSure = (entry: Entry) => entry === grown || (isOwn(entry) && !isOfOthers(entry))
  return { news, clear, isSure }
}
