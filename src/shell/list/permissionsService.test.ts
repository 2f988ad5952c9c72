/*
 * Checks, against a faked server, that permissions come out per zub: a right and a product that
 * sit in different zubs do not add up.
 */
import { expect, test } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { userCore } from '@/core/session/userCore'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { permissionsService } from './permissionsService'

test('a switch needs the product and the right in the same zub', async () => {
  const zub = { users: {}, groups: {}, repairSettings: { numeration: 'none' } }
  const city = { ...zub, ID: 1, name: 'City', products: ['ppm', 'housekeeping'] }
  const resort = { ...zub, ID: 2, name: 'Resort', products: [], guestSettings: { numeration: 'yearly' } }
  // Zub 2 may read `ppm` but lacks the product, and zub 1 has the product but not the right, so
  // `ppmActive` is false; `housekeeping` has both in zub 1.
  const rights = { 1: { housekeeping: { manage: 1 } }, 2: { ppm: { read: 1 }, repair: { createSelf: 1 } } }
  fakeServer(() => ({ success: true, zub: city, rights }))
  userCore.update({ ID: 5 })
  zubs.set({ 1: city, 2: resort })
  await zubGlobals.refresh()

  expect(await permissionsService.getPermissions()).toMatchObject({
    ppmActive: false,
    housekeepingActive: true,
    repairs: { allowCreateZubs: [{ ID: 2 }], showTickets: false },
    guestRequests: { allowCreateZubs: [], showTickets: true },
  })
})
