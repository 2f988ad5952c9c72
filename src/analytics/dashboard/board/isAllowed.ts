import { isRecord, toNumber, toText } from '@/lib/wire'
import type { BoardAccess } from './boardAccess'
import type { DashboardModuleRecord } from './boardRecords'

/** The home screen shows these itself, outside its board. */
const PARTS_OF_HOME = ['home', 'activityStream', 'tippUpdate', 'announcements']
const HOUSEKEEPING = ['housekeeping-work-statistic-module', 'housekeeping-work-time-statistic-module']

/** Whether the zub's products and the member's rights allow the module. */
export function isAllowed({ moduleType, config }: DashboardModuleRecord, access: BoardAccess): boolean {
  // Some clients store "REPAIR" in small letters.
  const options = isRecord(config.options) ? config.options : {}
  const tmType = toText(options.tmType).toUpperCase()
  const zubID = toNumber(options.zubID) || undefined
  const isStatistic = moduleType === 'statistics'
  if (PARTS_OF_HOME.includes(moduleType)) return false
  if (moduleType === 'currentAppointments') return access.activateCalendar()
  if (tmType === 'REPAIR')
    return access.activateRepairs(zubID) && (!isStatistic || access.allowRepairStats(zubID))
  if (tmType === 'GUEST')
    return access.activateGuestRequests(zubID) && (!isStatistic || access.allowGuestStats(zubID))
  return !HOUSEKEEPING.includes(String(config.type)) || access.allowHousekeepingStats(zubID)
}
