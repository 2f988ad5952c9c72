import { openFromHere } from '@/core/navigation/wayBack'
import type { OverviewType } from '@/housekeeping/overview/overviewTypes'

/** Opens the day's work or rooms, with only those that the figure counts, if one is given. */
export async function openOverview(
  overviewType: OverviewType,
  selectedZub: number,
  day: number,
  figure?: string,
): Promise<void> {
  await openFromHere({ path: '/housekeeping/overview', query: { overviewType, selectedZub, day, figure } })
}
