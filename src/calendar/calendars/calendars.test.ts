/*
 * Takes the calendar store through one session with a fake server: an empty list, a filled one,
 * the passing of an hour, a hint over the bus and a change of login. The steps build on one
 * another, and `requests` counts every call so far, so their order matters.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { userCore } from '@/core/session/userCore'
import { rootBus } from '@/lib/rootBus'
import { calendars } from './calendars'
import { subscribersOf } from './subscribers'

afterEach(() => {
  userCore.clear()
  vi.useRealTimers()
})

const house = {
  ID: '1',
  zubID: '1',
  name: 'Food &amp; &quot;Drinks&quot; &amp; more',
  color: '#3b76c4',
  isActive: '1',
  currentUserRights: { editSelf: 1 },
  subscriptions: { all: true },
}
/**
 * Has neither name nor colour, and an empty list for its subscriptions. It may be edited but is
 * inactive, so nothing can be created in zub 3.
 */
const former = { ID: 2, zubID: 3, isActive: 0, currentUserRights: { edit: true }, subscriptions: [] }

it('reads the calendars once an hour, and anew at a hint of the server', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  userCore.update({ ID: 7 })
  let calendar: unknown = []
  const requests = fakeServer(() => ({ calendar }))
  const reads = async () => {
    await calendars.load()
    return requests.length
  }

  // An empty list never counts as fresh, so the second call asks again.
  expect([await reads(), await reads()]).toEqual([1, 2])
  calendar = { 1: house, 2: former }
  expect(await reads()).toBe(3)
  // The stored answer comes first, and was empty.
  await vi.waitFor(() => expect(calendars.getArray()).toHaveLength(2))
  expect(await reads()).toBe(3)
  expect([calendars.getCalendarName(1), calendars.getCalendarColor(9)]).toEqual([
    'Food & "Drinks" & more',
    '#fff',
  ])
  expect([calendars.mayCreateIn(1), calendars.mayCreateIn(3)]).toEqual([true, false])
  expect([subscribersOf(1), subscribersOf(2)]).toEqual([{}, { memberIDs: [], groupIDs: [] }])

  // One millisecond more than the hour, which itself still counts as fresh.
  vi.setSystemTime(Date.now() + 3_600_001)
  expect(await reads()).toBe(4)
  rootBus.emit('cacheUpdated', ['calendars'])
  rootBus.emit('cacheUpdated', ['calendar'])
  await vi.waitFor(() => expect(requests).toHaveLength(5))

  userCore.update({ ID: 8 })
  expect(calendars.getArray()).toEqual([])
})
