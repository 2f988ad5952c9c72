import { openFromHere } from '@/core/navigation/wayBack'
import { getHousekeepingZubs } from '@/housekeeping/binding/access'
import type { StatusCriteria } from '@/housekeeping/overview/filter/overviewFilter'
import type { OverviewType } from '@/housekeeping/overview/overviewTypes'

/** Whether the member can see the zub's rooms. The figures of another one lead nowhere. Reactive. */
export const hasOverview = (zubID: number): boolean =>
  getHousekeepingZubs('housekeeping').some(({ ID }) => ID === zubID)

/** Opens the day's work or rooms, with only those of the given statuses. */
export async function openOverview(
  overviewType: OverviewType,
  selectedZub: number,
  day: number,
  criteria: StatusCriteria = {},
): Promise<void> {
  const statuses = Object.entries(criteria).map(([key, values]) => [key, values.join()] as const)
  const query = { overviewType, selectedZub, day, ...Object.fromEntries(statuses) }
  await openFromHere({ path: '/housekeeping/overview', query })
}
