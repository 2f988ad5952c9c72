import type { TreeNode } from '@/core/reference/tree'
import { mark } from '@/i18n/lang'
import { readEach, toNumber, type WireList, type WireNumber } from '@/lib/wire'

/** How many items were entered at one node of the tree, or with one text that was typed in by hand. */
interface WireCountRow {
  ID?: WireNumber | null
  count?: WireNumber | null
  locationName?: string | null
  categoryTypeName?: string | null
}

export interface CountRow {
  ID: number
  count: number
  name: string
}

export interface CountsAnswer {
  res?: WireList<WireCountRow>
}

export const toRows = ({ res }: CountsAnswer): CountRow[] =>
  readEach(res, ({ ID, count, locationName, categoryTypeName }) => ({
    ID: toNumber(ID),
    count: toNumber(count),
    name: locationName ?? categoryTypeName ?? '',
  }))

/** The level of what was typed in by hand. The node IDs of the others are positive. */
export const MANUAL = -1
/** The bar that takes the rest. */
export const OTHER = mark('Other', 'statistic')

const MOST_ENTRIES = 20

function idsIn(node: TreeNode): Set<number> {
  return new Set([node.ID, ...node.children.flatMap((child) => [...idsIn(child)])])
}

/** One bar for each child with items at or below it. Children of one name share a bar. */
export function overviewOf(node: TreeNode, counts: readonly CountRow[]): CountRow[] {
  const bars = new Map<string, CountRow>()
  for (const child of node.children) {
    const IDs = idsIn(child)
    const found = counts.filter(({ ID }) => IDs.has(ID))
    if (!found.length) continue
    const bar = bars.get(child.name) ?? { ID: child.ID, name: child.name, count: 0 }
    bar.count += found.reduce((sum, { count }) => sum + count, 0)
    bars.set(child.name, bar)
  }
  return [...bars.values()]
}

/** The first entries by themselves; the last bar takes all the others. */
export function topOf(entries: readonly CountRow[], maxEntries = 10): CountRow[] {
  const limit = Math.min(maxEntries, MOST_ENTRIES)
  const rest = entries.slice(limit - 1)
  const others = { ID: MANUAL, name: OTHER, count: rest.reduce((sum, { count }) => sum + count, 0) }
  return [...entries.slice(0, limit - 1), ...(rest.length ? [others] : [])]
}

export const countsBelow = (node: TreeNode, counts: readonly CountRow[]): CountRow[] => {
  const IDs = idsIn(node)
  return counts.filter(({ ID }) => IDs.has(ID))
}
