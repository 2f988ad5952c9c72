/*
 * Narrows results by reading type and ID from each ref and asking the zubs about membership.
 */
import { zubs } from '@/core/zubs/zubs'
import type { RecipientType, SearchResult } from '../frame/picker'
import { parseRecipient } from './recipientRef'

/** Keeps the members and groups of that kind and that zub. */
export function narrowRecipients(
  results: SearchResult[],
  { type, zubID }: { type?: RecipientType | null; zubID?: number },
): SearchResult[] {
  // With nothing to narrow by, the same array is returned, including refs that cannot be read; a
  // zub ID of 0 counts as none.
  if (!type && !zubID) return results
  return results.filter((result) => {
    const parsed = parseRecipient(result)
    if (!parsed || (type && parsed.type !== type)) return false
    if (!zubID) return true
    return parsed.type === 'user' ? zubs.isUserInZub(parsed.ID, zubID) : zubs.getGroup(parsed.ID, zubID)
  })
}
