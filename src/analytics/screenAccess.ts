import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import type { ZubRecord } from '@/core/zubs/records'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { report } from '@/tasks/pdf/report'

/** Whether the current zub has the analytics screen for the member. Reactive, like the other answers. */
export function mayReadAnalytics(): boolean {
  const zubID = zubGlobals.zub?.ID ?? 0
  return user.hasProduct('analytics', zubID) && rights.hasAccess(zubID, 'analytics', 'read')
}

const REPORTING_AREAS = ['repair', 'guest', 'tasks', 'housekeeping', 'asset', 'idea']

/** Whether the member may schedule reports on anything in the current zub. */
export function mayReadReports(): boolean {
  const tools = Object.values(zubs.getTmTools()).map(({ v2_tasks_type }) => reportArea(v2_tasks_type))
  const zubID = zubGlobals.zub?.ID ?? 0
  return [...REPORTING_AREAS, ...tools].some((area) => rights.hasAccess(zubID, area, 'report'))
}

/** Whether a table of figures can be sent to the member regularly. */
export const maySchedule = (): boolean => report.isAvailable() && mayReadReports()

/** What the right to report on items of this type is called in the rights table. */
export const reportArea = (itemType: string): string => (itemType === 'TOOL1' ? 'tmTool1' : itemType)

/** The zubs whose statistics of an area the member may see, the current one first. */
export const zubsWithStatistics = (area: string): ZubRecord[] =>
  user
    .getSortedZubs()
    .filter(({ ID, products }) => products.includes('tmStatDiags') && rights.hasAccess(ID, area, 'statistic'))
