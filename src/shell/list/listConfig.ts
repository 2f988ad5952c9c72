import type { MaybeRefOrGetter } from 'vue'
import type { FilterPatch, Filters } from './filters/filters'
import type { PeriodForm } from './filters/period'
import type { SavedFilterRules } from './filters/savedPayload'
import type { ListStyle } from './vocabulary/listStyles'

/** The full-text search takes the listing's place, and ends with the next change of another filter. */
interface FullTextSearch {
  /** The kind of item to search for. */
  type: number
  /** Asks for the results in the shape of the listing's entries. */
  listingObj?: true
}

/** The search text is one more filter of the listing. */
interface SearchFilter {
  param: string
}

export interface ListSections<Item> {
  /** The entry's section, or nothing for no header. Saved filters store these names, so they are not translated. */
  of: (item: Item, filters: Filters) => string | undefined
  label: (name: string) => string
}

/** Everything that makes one list differ from another. */
export interface ListConfig<Item, Answer> {
  /** The screen's route, which must keep the screen when the query changes. */
  path: string
  /** The fields that identify an entry, in the entries and in the address. Default: `ID`. */
  idKeys?: readonly string[]
  /** Sent with every request and left out of the address. */
  defaults?: MaybeRefOrGetter<Filters>
  /** A rule between filters, such as "a group shows all". Returns what has to change along with `next`. */
  adjust?: (next: Filters, previous: Filters) => FilterPatch | undefined

  /** How its server reads `periodStart` and `periodEnd`. Default: "31.12.2026". */
  periodForm?: PeriodForm

  url: string | ((filters: Filters) => string)
  /** Reshapes the request body, which is otherwise the defaults overlaid by the address's parameters. */
  query?: (params: Filters) => Record<string, unknown>
  /** Reads an answer of the listing or of the search: `(answer) => (answer.events ?? answer.results)?.map(toTask)`. */
  entries: (answer: Answer) => Item[] | null | undefined
  /** Whether the list shows an entry that has just come. By itself, it shows all. */
  holds?: (item: Item, filters: Filters) => boolean
  /**
   * What an entry tells of, as `itemUpdated` and `itemRemoved` name it: mostly the entry itself. It changes and goes with
   * that. Without this, entries stay as the server has sent them.
   */
  itemOf?: (item: Item) => object | undefined
  search?: FullTextSearch | SearchFilter
  sections?: ListSections<Item>
  /** The first load waits for this, so that the screen itself can open without. */
  ready?: () => Promise<unknown>
  /** Stores what the member has seen with any filters. By itself, a list stores its first page with the usual ones. */
  storesAll?: boolean
  /** Lists of one kind, such as one for each member, share this place in the store. It holds the latest of them. */
  storedAs?: string

  /** Opens the entry's own screen. Without it, and in the split style, the entry is shown in place. */
  open?: (item: Item) => unknown
  /** Loads the list even while the address names an entry. The split style implies it. */
  itemAlwaysInList?: boolean
  /** The screen has no in-place detail: an entry named by the address is only marked. */
  noSingleItem?: boolean
  /** May refuse to close the entry shown in place. */
  beforeCloseDetails?: (reason: CloseReason) => boolean
  /** Filters whose change is a step of its own in the history, like opening an entry. */
  historyKeys?: readonly string[]

  savedFilters?: SavedFilterRules
  /** The settings module that remembers the list style, and the style of a member who never chose one. */
  listStyle?: { module: string; fallback: ListStyle }

  /** Called with every answer that is shown, stored and fresh. */
  onSuccess?: (answer: Answer) => void
  /** Takes the place of the "Loading error" dialog. */
  onLoadError?: (error: unknown) => void
}

export type CloseReason = 'close' | 'filter' | 'titleClick'
