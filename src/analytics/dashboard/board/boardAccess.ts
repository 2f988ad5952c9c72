import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'

const HOUSEKEEPING_RIGHTS = ['manage', 'readOther', 'administrate']

const currentZub = () => zubGlobals.zub?.ID ?? 0
const hasProduct = (product: string, zubID = currentZub()) => user.hasProduct(product, zubID)
const mayDo = (area: string, action: string, zubID = currentZub()) => rights.hasAccess(zubID, area, action)

/**
 * What a zub's products and the member's rights in it allow on a board. A module can show another zub than the current one.
 * Every answer is reactive.
 */
export const boardAccess = {
  activateDashboard: () => hasProduct('dashboard'),
  activateRepairs: (zubID?: number) => hasProduct('repairTool', zubID),
  activateGuestRequests: (zubID?: number) => hasProduct('guestRequest', zubID),
  activateCalendar: () => hasProduct('calendar2'),

  allowEditDashboard: () => mayDo('dashboard', 'edit'),
  allowRepairStats: (zubID?: number) => mayDo('repair', 'statistic', zubID),
  allowGuestStats: (zubID?: number) => mayDo('guest', 'statistic', zubID),

  allowHousekeepingStats: (zubID?: number) =>
    hasProduct('housekeeping', zubID) &&
    HOUSEKEEPING_RIGHTS.some((action) => mayDo('housekeeping', action, zubID)),

  /** The current zub's task tools whose statistics the member may see. */
  toolsWithStatistics: (): TmToolRecord[] =>
    Object.values(zubs.getTmTools(currentZub())).filter(({ accessedType }) =>
      mayDo(accessedType, 'statistic'),
    ),
}

export type BoardAccess = typeof boardAccess
