import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'

const HOUSEKEEPING_RIGHTS = ['manage', 'readOther', 'administrate']

const currentZub = () => zubGlobals.zub?.ID ?? 0
const hasProduct = (product: string) => user.hasProduct(product, currentZub())
const mayDo = (area: string, action: string) => rights.hasAccess(currentZub(), area, action)

/** What the current zub's products and the member's rights allow on a board. Every answer is reactive. */
export const boardAccess = {
  activateDashboard: () => hasProduct('dashboard'),
  activateRepairs: () => hasProduct('repairTool'),
  activateGuestRequests: () => hasProduct('guestRequest'),
  activateCalendar: () => hasProduct('calendar2'),

  allowEditDashboard: () => mayDo('dashboard', 'edit'),
  allowRepairStats: () => mayDo('repair', 'statistic'),
  allowGuestStats: () => mayDo('guest', 'statistic'),

  /** A module can show another zub than the current one. */
  allowHousekeepingStats: (zubID = currentZub()) =>
    user.hasProduct('housekeeping', zubID) &&
    HOUSEKEEPING_RIGHTS.some((action) => rights.hasAccess(zubID, 'housekeeping', action)),

  /** The current zub's task tools whose statistics the member may see. */
  toolsWithStatistics: (): TmToolRecord[] =>
    Object.values(zubs.getTmTools(currentZub())).filter(({ accessedType }) =>
      mayDo(accessedType, 'statistic'),
    ),
}

export type BoardAccess = typeof boardAccess
