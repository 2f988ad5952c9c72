/*
 * Calls the four operations in turn and compares the requests the fake server has seen, in that
 * order.
 */
import { expect, it } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { ppmApi } from './ppmApi'

it('plans maintenance by the method and address of each operation', async () => {
  const seen = fakeServer(() => ({}))
  await ppmApi.getWorkSchedule('01.03.2024', '07.03.2024', 5)
  await ppmApi.createSettingGroup({})
  await ppmApi.updateSettingGroup(3, {})
  await ppmApi.deleteSettingGroup(3)

  // Anything after a question mark is cut off, so the query values are not compared.
  expect(seen.map(({ method, path }) => `${method} ${path.replace(/\?.*/, '')}`)).toEqual([
    'GET ppm/workSchedule',
    'POST ppm/setting-groups',
    'PATCH ppm/setting-groups/3',
    'DELETE ppm/setting-groups/3',
  ])
})
