/*
 * Feeds `parkingField` a stubbed list of zubs and checks the options it gathers from them.
 */
import { expect, it, vi } from 'vitest'
import { user } from '@/core/session/user'
import { parkingField } from './filterFields'

it("offers the parking states of all the member's hotels, each once, and is not there if none parks", () => {
  const zub = { ID: 1, name: '', products: [], users: {}, groups: {} }
  const parts = { type: 'parts', label: 'Waiting for parts' }
  const getSortedZubs = vi.spyOn(user, 'getSortedZubs')
  // Zub 1 has no parking states at all, 'old' is disabled and so left out, 'parts' comes twice but
  // counts once, and 'guest' has no type, so its key becomes the value.
  getSortedZubs.mockReturnValue([
    zub,
    { ...zub, ID: 2, repairParkingStates: { parts, old: { label: 'Old', disabled: '1' } } },
    { ...zub, ID: 3, repairParkingStates: { parts, guest: { label: 'Room occupied' } } },
  ])
  expect(parkingField()).toMatchObject({
    options: [
      { value: 'notParked' },
      { value: 'parkingOnly' },
      { value: 'normal' },
      { value: 'parts', label: 'Waiting for parts' },
      { value: 'guest', label: 'Room occupied' },
    ],
  })
  getSortedZubs.mockReturnValue([zub])
  expect(parkingField()).toBe(false)
})
