import { WordedFailure } from '@/core/errors/WordedFailure'
import { unlessRefused } from '@/core/http/refusals'
import { absenceText } from '@/shell/detail/absenceText'
import type { ItemKey } from './itemKey'

/** Tells an occurrence from the others of its series, and from other items. */
export interface Occurrence {
  itemID: number
  dayID?: number
  /** Stays the same when it is moved to another day. */
  eventID?: number
  /** The item has no other. */
  isOnly?: boolean
}

export interface OccurrenceReader<Detail> {
  read: (key: ItemKey) => Promise<Detail>
  about: (detail: Detail) => Occurrence
  /** Where a colleague may have moved an occurrence to, as days. 0 leaves it to the server. */
  otherDays?: (key: ItemKey, eventID: number | undefined) => Promise<readonly number[]>
}

/**
 * Reads an edited item, also if a colleague has moved it to another day meanwhile. Without an `eventID` any occurrence will do
 * where the day is left to the server.
 */
export async function readOccurrence<Detail>(
  { read, about, otherDays }: OccurrenceReader<Detail>,
  key: ItemKey,
  eventID?: number,
): Promise<Detail> {
  function isIt(detail: Detail): boolean {
    const now = about(detail)
    if (now.itemID !== key.ID) return false
    if (now.isOnly || !key.dayID) return true
    return eventID && now.eventID ? now.eventID === eventID : now.dayID === key.dayID
  }

  const reading = read(key)
  const present = await unlessRefused(reading)
  if (present && isIt(present)) return present
  for (const dayID of key.dayID && otherDays ? await otherDays(key, eventID) : []) {
    const moved = await unlessRefused(read({ ...key, dayID }))
    if (moved && isIt(moved)) return moved
  }
  if (present) throw new WordedFailure(absenceText('gone'))
  return reading
}
