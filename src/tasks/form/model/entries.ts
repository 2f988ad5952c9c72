import { isLackOfNetwork } from '@/core/http/refusals'
import type { TreeInputValue, TreeOperations } from '@/core/reference/tree'

export interface FreeEntry {
  ID: null
  type: 'tag'
  name: string
  shortName: string
}

/** A category or a location: a node of its tree, or something typed. */
export type Entry = TreeInputValue | FreeEntry

export type EntryTree = Pick<TreeOperations, 'getSearchInputValue'>

export const freeEntry = (text: string): FreeEntry => ({ ID: null, type: 'tag', name: text, shortName: text })

/** The node's entry, if the tree knows it, followed by the free texts that are not empty. */
export function entriesOf(
  tree: EntryTree | undefined,
  ID: number | null | undefined,
  ...texts: (string | undefined)[]
): Entry[] {
  const node = ID ? tree?.getSearchInputValue(ID) : null
  return [...(node ? [node] : []), ...texts.flatMap((text) => (text ? freeEntry(text) : []))]
}

/**
 * Loads the tree of an entry that the address names. Without it, the item would be saved without that entry, so it rejects
 * while there is no network, and can be called again. A tree that the server does not give leaves the field empty.
 */
export async function loadTreeOf(ID: number | null | undefined, tree?: { load: () => PromiseLike<unknown> }) {
  try {
    await tree?.load()
  } catch (failure) {
    if (ID && isLackOfNetwork(failure)) throw failure
  }
}

export const lastNodeID = (entries: readonly Entry[]): number | undefined =>
  entries.findLast(({ ID }) => ID)?.ID ?? undefined

export const placeTextOf = (entries: readonly Entry[]): string =>
  entries.map(({ shortName }) => shortName).join(', ')

export const freeTextOf = (entries: readonly Entry[]): string =>
  entries.flatMap(({ ID, name }) => (ID ? [] : name)).join(', ')
