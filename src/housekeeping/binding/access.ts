import { computed } from 'vue'
import { getProductForBasicSettingsType, type BasicSettingsType } from '@/common/housekeeping/variant'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import type { ZubRecord } from '@/core/zubs/records'

const WORK_RIGHTS = ['read', 'readOther', 'manage', 'administrate']

/** The member's zubs that have the variant's product and in which they may see its work. */
export function getHousekeepingZubs(type: BasicSettingsType): ZubRecord[] {
  const product = getProductForBasicSettingsType(type)
  return user
    .getSortedZubs()
    .filter((zub) => zub.products.includes(product))
    .filter((zub) => WORK_RIGHTS.some((action) => rights.hasAccess(zub.ID, product, action)))
}

export function useAccess(type: BasicSettingsType, selectedZub: () => number) {
  const may = (action: string) => rights.hasSomeAccess(getProductForBasicSettingsType(type), action)
  return computed(() => ({
    allowHousekeepingRead: may('read'),
    allowHousekeepingReadOther: may('readOther'),
    allowHousekeepingManage: may('manage'),
    allowHousekeepingAdministrate: may('administrate'),
    allowReportZub: may('report'),
    allowMinibarReports: ['administrate', 'export', 'report'].some((action) =>
      rights.hasAccess(selectedZub(), 'minibar', action),
    ),
    allowEditWorkUnits: rights.hasAccess(selectedZub(), 'roomLocation', 'configureRooms'),
    userIsAdminForSelectedZub: user.getUserIsAdmin(user.get(), selectedZub()),
    assetsActive: user.hasProduct('assets'),
    minibarActive: user.hasProduct('minibar'),
  }))
}
