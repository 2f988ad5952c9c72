import { openFromHere } from '@/core/navigation/wayBack'
import { getHousekeepingZubs } from '@/housekeeping/binding/access'
import type { OverviewType } from '@/housekeeping/overview/overviewTypes'
import { inAddress } from '@/lib/dates/chosenDay'

/** Whether the member can see the zub's rooms. The figures of another one lead nowhere. Reactive. */
export const hasOverview = (zubID: number): boolean =>
  getHousekeepingZubs('housekeeping').some(({ ID }) => ID === zubID)

/** Opens the day's work or rooms, with only those that the figure counts, if one is given. */
export async function openOverview(
  overviewType: OverviewType,
  selectedZub: number,
  day: number,
  figure?: string,
): Promise<void> {
  const query = { overviewType, selectedZub, day: inAddress(day), figure }
  await openFromHere({ path: '/housekeeping/overview', query })
}
