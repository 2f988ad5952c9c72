/*
 * Decides which zubs a housekeeping or maintenance screen may offer and which it prefers, from the
 * member's zubs, products and rights.
 */
import { getProductForBasicSettingsType, type BasicSettingsType } from '@/common/housekeeping/variant'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import type { ZubRecord } from '@/core/zubs/records'
import { zubGlobals } from '@/core/zubs/zubGlobals'

/**
 * Any one of these is enough to see the work.
 */
const WORK_RIGHTS = ['read', 'readOther', 'manage', 'administrate']

/** The member's zubs that have the variant's product and in which they may see its work. */
export function getHousekeepingZubs(type: BasicSettingsType): ZubRecord[] {
  const product = getProductForBasicSettingsType(type)
  return user
    .getSortedZubs()
    .filter((zub) => zub.products.includes(product))
    .filter((zub) => WORK_RIGHTS.some((action) => rights.hasAccess(zub.ID, product, action)))
}

/**
 * May name a zub that getHousekeepingZubs leaves out, so useDayAndZub looks it up in that list
 * first.
 */
export function getDefaultZub(type: BasicSettingsType): number | undefined {
  const { zub } = zubGlobals
  return (type === 'ppm' ? zub?.ppmZubID : zub?.housekeepingZubID) ?? zub?.ID
}
