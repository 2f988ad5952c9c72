/*
 * Groups the day's status changes and work times by member, so that a view can look up one
 * member's share directly.
 */
import { groupBy } from '@/lib/collections/groupBy'
import type { Breaks, StatusChanges } from '../../timeline/timeline'
import type { WorkStatusChangeRecord } from '../../works/workRecords'
import type { WorkTimeRecord } from '../../workTime/workTimeApi'
import { isOpenWorkTime } from '../../workTime/workTimeRules'

/**
 * Nested by member, then unit: changes by member 7 in units 3 and 4 give 7 → {3: […], 4: […]}.
 */
export function statusChangesOf(changes: readonly WorkStatusChangeRecord[]): StatusChanges {
  const members = [...groupBy(changes, ({ assignedUserID }) => assignedUserID)]
  return new Map(members.map(([userID, theirs]) => [userID, groupBy(theirs, ({ unitID }) => unitID)]))
}

/** Without the breaks that somebody forgot to end. */
export function breaksOf(times: readonly WorkTimeRecord[]): Breaks {
  const breaks = times.filter((time) => time.type === 'pause' && (time.endTime || isOpenWorkTime(time)))
  return groupBy(breaks, ({ userID }) => userID)
}

/**
 * A member without breaks has no entry, which counts as false.
 */
export const isInBreak = (breaks: Breaks, userID: number): boolean =>
  breaks.get(userID)?.some(isOpenWorkTime) ?? false
