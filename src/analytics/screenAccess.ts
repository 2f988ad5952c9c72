import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import type { ZubRecord } from '@/core/zubs/records'
import { zubGlobals } from '@/core/zubs/zubGlobals'

/** Whether the current zub has the analytics screen for the member. Reactive, like the other answers. */
export function mayReadAnalytics(): boolean {
  const zubID = zubGlobals.zub?.ID ?? 0
  return user.hasProduct('analytics', zubID) && rights.hasAccess(zubID, 'analytics', 'read')
}

/** What the right to report on items of this type is called in the rights table. */
export const reportArea = (itemType: string): string => (itemType === 'TOOL1' ? 'tmTool1' : itemType)

/** The zubs whose statistics of an area the member may see, the current one first. */
export const zubsWithStatistics = (area: string): ZubRecord[] =>
  user
    .getSortedZubs()
    .filter(({ ID, products }) => products.includes('tmStatDiags') && rights.hasAccess(ID, area, 'statistic'))
