/*
 * Checks which answers are shared between callers and which are fetched anew. Both tests change a
 * variable that the fake server's callback reads, so later requests get a different answer than
 * earlier ones.
 */
import { expect, it, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { rootBus } from '@/lib/rootBus'
import { hskApi } from './hskApi'
import { settingGroups } from './settingGroups'

it('shares routines per zub and variant, forgets a refusal, and never keeps credits', async () => {
  let success = false
  const seen = fakeServer(() => ({ success, routines: [{ ID: '1', group: 'A' }, { ID: '2' }], result: {} }))
  await expect(hskApi.getRoutines(5, 'ppm').result).rejects.toThrow()
  success = true
  await Promise.all([hskApi.getRoutines(5, 'ppm').result, hskApi.getRoutines(5, 'ppm').result])
  expect(await hskApi.getRoutinesByGroup(5, 'A').result).toMatchObject([{ ID: 1 }])
  // One refused request, one shared by the two parallel calls and one for the group variant make
  // three.
  expect(seen).toHaveLength(3)

  await hskApi.getUsersWithCredits(5, '05.03.2024', 1).result
  await hskApi.getUsersWithCredits(5, '05.03.2024', 1).result
  // Two equal calls for credits add two requests, 3 + 2 = 5.
  expect(seen).toHaveLength(5)
})

it("refreshes setting groups with the server's answer, not the stored one", async () => {
  let name = 'Single'
  fakeServer(() => ({ success: true, settingGroups: [{ ID: '1', routineID: '3', name }] }))
  const handle = await settingGroups.getForZub(5)

  name = 'Double'
  await handle.refresh()
  expect(handle.getByRoutineIDs([3])).toMatchObject([{ name: 'Double' }])

  name = 'Suite'
  // The event only names a key, so the handle has to fetch again and the test waits for that.
  rootBus.emit('cacheUpdated', ['settingGroups'])
  await vi.waitFor(() => expect(handle.settingGroups).toMatchObject([{ name: 'Suite' }]))
  expect(await settingGroups.getForZub(5)).toBe(handle)
})
