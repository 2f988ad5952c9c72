/*
 * Turns the member's rights and the products and settings of their zubs into switches for the
 * lists. `derive` works them out from the zubs it is given and from `rights`. The getter runs it
 * anew on each access, and `getPermissions` waits for both sources before it reads the getter.
 */
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import type { ZubRecord } from '@/core/zubs/records'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { mayCreate } from '../items/mayCreate'

interface ModulePermissions {
  /** In the member's order of zubs. */
  allowCreateZubs: ZubRecord[]
  showManageLists: boolean
  showManageLocations: boolean
  /** Some zub numbers its items. */
  showTickets: boolean
}

export interface PermissionRecord {
  ppmActive: boolean
  assetsActive: boolean
  housekeepingActive: boolean
  repairs: ModulePermissions
  guestRequests: ModulePermissions
}

const WORK_ACTIONS = ['read', 'readOther', 'manage', 'administrate']

const holdsAny = (zub: ZubRecord, area: string, actions: string[]) =>
  actions.some((action) => rights.hasAccess(zub.ID, area, action))

function derive(zubs: ZubRecord[]): PermissionRecord {
  // Product and right must meet in one zub: `ppm` in zub 1 with `read` in zub 2 gives false.
  const worksIn = (product: string) =>
    zubs.some((zub) => zub.products.includes(product) && holdsAny(zub, product, WORK_ACTIONS))

  // Empty or missing settings count as `none`. The locations switch does not depend on `area`, so
  // both modules get the same.
  const ofModule = (area: 'repair' | 'guest'): ModulePermissions => ({
    allowCreateZubs: zubs.filter(({ ID }) => mayCreate(area.toUpperCase(), ID)),
    showManageLists: rights.hasSomeAccess(area, 'editCategoryTree'),
    showManageLocations: rights.hasSomeAccess('roomLocation', 'administrate'),
    showTickets: zubs.some((zub) => (zub[`${area}Settings`]?.numeration || 'none') !== 'none'),
  })

  return {
    ppmActive: worksIn('ppm'),
    assetsActive: zubs.some((zub) => zub.products.includes('assets')),
    housekeepingActive: worksIn('housekeeping'),
    repairs: ofModule('repair'),
    guestRequests: ofModule('guest'),
  }
}

/** The switches of the repair and guest request lists that follow from the member's rights and products. */
export const permissionsService = {
  /** Reactive: everything is off until the rights are there. */
  get permissions(): PermissionRecord {
    return derive(user.getSortedZubs())
  },

  async getPermissions(): Promise<PermissionRecord> {
    // If either promise rejects, so does this, and nothing is derived.
    await Promise.all([rights.promise, zubGlobals.promise])
    return permissionsService.permissions
  },
}
