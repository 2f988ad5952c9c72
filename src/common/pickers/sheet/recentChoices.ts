/*
 * Remembers the refs of recent picks, separately for each member and kind of picker.
 */
import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { withAdded, type SearchResult } from '../frame/picker'

const KEPT = 20

const store = localStorageCache('recentChoices')
/**
 * Built at each call, so the key follows whoever is logged in.
 */
const storeKey = (kind: string) => `${userCore.get().ID}_${kind}`

/** What this member last picked on this phone, newest first. */
export async function recentChoices(kind: string): Promise<SearchResult[]> {
  const stored = await store.getItem(storeKey(kind))
  return Array.isArray(stored) ? stored.map((ref) => ({ ref: String(ref) })) : []
}

export async function rememberChoices(kind: string, chosen: readonly SearchResult[]): Promise<void> {
  // Reversed, so that the latest pick leads and the older ones follow. The cut below then drops
  // the oldest.
  const refs = withAdded(chosen.toReversed(), await recentChoices(kind)).map(({ ref }) => ref)
  await store.setItem(storeKey(kind), refs.slice(0, KEPT))
}
