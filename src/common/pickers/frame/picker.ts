import type { IconNode } from 'lucide'
import type { TreeNode } from '@/core/reference/tree'

/** Two results with the same `ref` are the same thing. */
export interface SearchResult {
  ref: string
  score?: number
}

/** How a result shows as a row and as a chip. */
export interface ResultLook {
  name: string
  /** The row's second line. */
  detail?: string
  /** For the chip, where it says more than `name`. */
  fullName?: string
  color?: string
  icon?: IconNode
  /** Set for a member, who shows with a picture. */
  userID?: number
  imageUrl?: string
}

/** What the field and the sheet need of a search, whatever it finds. */
export interface Picker {
  readonly headline: string
  readonly list: readonly SearchResult[]
  /** Above 0 it limits the selection; the oldest entries make room. */
  readonly maxSelected: number
  readonly allowSelectAll: boolean
  readonly isLoadingIndex: boolean
  readonly hasFailed: boolean
  /** The trees to browse in place of a flat list. */
  readonly roots?: readonly TreeNode[]
  readonly freeTextQuery: string

  /** Loads what there is to find, or tries again. Never rejects: see `hasFailed`. */
  onFocusInput(): Promise<void>
  query(text: string, applyCustomFilter?: boolean): SearchResult[]
  getAll(applyCustomFilter?: boolean): SearchResult[]
  lookOf(result: SearchResult): ResultLook
  /** The entry that a typed text makes, where the picker takes free tags. */
  freeTagOf?(text: string): SearchResult | undefined
  /** Asked before the sheet ticks an entry. */
  mayAdd(result: SearchResult, list: readonly SearchResult[]): boolean | Promise<boolean>
  /** Those of the shown entries that "Select all" takes. */
  selectable(shown: readonly SearchResult[]): Promise<readonly SearchResult[]>
  selectList(results: readonly SearchResult[], text?: string): void
}

export interface SheetConfig {
  headline?: string
  query?: string
  /** Says why there is no more to find, or nothing. */
  limitText?: string
  applyCustomFilter?: boolean
  /** False only answers with the choice, and leaves the picker's own list alone. */
  autoselect?: boolean
  /** "tags" offers the typed text as an entry; "text" keeps it as `freeTextQuery` when nothing is picked. */
  freetext?: 'tags' | 'text'
  /** A comma or semicolon is typed, and does not pick. */
  keepsCommas?: boolean
  /** The root of a tree can be picked too. */
  withRoot?: boolean
  /** Narrows the sheet to these zubs' trees, or offers them as a filter of members and groups. */
  zubs?: readonly { ID: number; name: string }[]
  /** The zub and the kind of recipient shown at first, and the kinds on offer. */
  zub?: { ID: number } | null
  filters?: { type?: RecipientType | null }
  types?: readonly RecipientType[]
  hideRecipientCount?: boolean
}

export type RecipientType = 'user' | 'group'

export function refsOf(list: readonly SearchResult[]): Set<string> {
  return new Set(list.map(({ ref }) => ref))
}

export function hasRef(list: readonly SearchResult[], { ref }: SearchResult): boolean {
  return list.some((entry) => entry.ref === ref)
}

export function withoutRef(list: readonly SearchResult[], { ref }: SearchResult): SearchResult[] {
  return list.filter((entry) => entry.ref !== ref)
}

/** Appends those that are not in the list yet, and keeps the newest `max`. */
export function withAdded(
  list: readonly SearchResult[],
  added: readonly SearchResult[],
  max = -1,
): SearchResult[] {
  const refs = refsOf([...list, ...added])
  return [...refs].slice(max > 0 ? -max : 0).map((ref) => ({ ref }))
}

export function haveSameRefs(a: readonly SearchResult[], b: readonly SearchResult[]): boolean {
  const refs = refsOf(a)
  return a.length === b.length && b.every(({ ref }) => refs.has(ref))
}

export type ResultFilter = (results: SearchResult[]) => SearchResult[]
