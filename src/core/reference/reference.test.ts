/*
 * Runs the reference services against a faked server and checks how they load, store, fail,
 * recover and refresh, and how the trees and absences built on them read their answers. Most tests
 * call `startApp`, which gives them new module instances, and then change what the server
 * responds. `localStorage` is emptied before each test but not by `startApp`, so a test can play
 * two runs of the app in a row.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { DeferredWithUpdate } from '@/lib/DeferredWithUpdate'
// Compiled here, so that the first test does not spend its time on it.
import './roomLocations'

/**
 * A TypeError is what `fetch` rejects with when there is no connection.
 */
const drop = () => {
  throw new TypeError('Failed to fetch')
}
/**
 * IDs and levels are partly texts and partly numbers, so the lookups have to cope with both.
 */
const root = (...children: object[]) => ({ 1: { ID: '1', name: 'Hotel', level: '1', children } })
const floor = { ID: 2, name: 'Floor 2', level: 2, children: [{ ID: '7', name: 'Room 204', level: 3 }] }

/** A new run of the app: the services start over, the store stays. */
async function startApp(respond: (path: string) => unknown) {
  // Has to come before the imports below, which otherwise would hand back services that already
  // hold data.
  vi.resetModules()
  const { fakeServer } = await import('@/core/http/fakeServer')
  return {
    requests: fakeServer(({ path }) => respond(path)),
    ...(await import('@/lib/rootBus')),
    ...(await import('./roomLocations')),
    ...(await import('./typeTrees')),
    ...(await import('./templateCategories')),
    ...(await import('./handbookCategories')),
    ...(await import('./apiPartners')),
  }
}

beforeEach(() => localStorage.clear())

test('a tree finds nodes by number or text and names their path without the root', async () => {
  const { roomLocations, requests } = await startApp(() => ({ success: true, locations: root(floor) }))
  // Importing a service asks for nothing; the first use does.
  expect(requests).toHaveLength(0)
  // This read finds the empty tree and starts the load. The `load` below joins it, so one request
  // is made in total.
  expect(roomLocations.find(7)).toBeNull()
  await roomLocations.load()

  expect(requests).toHaveLength(1)
  expect(roomLocations.getPath('7')?.map((node) => node.ID)).toEqual([1, 2, 7])
  expect(roomLocations.getSearchInputValue(7)).toEqual({
    ID: 7,
    type: 'category',
    name: 'Floor 2 > Room 204',
    shortName: 'Room 204',
  })
  // The name of a path leaves out the root, so the root itself has nothing to show.
  expect(roomLocations.getSearchInputValue(1)).toBeNull()
  expect(roomLocations.getPath(99)).toBeNull()
})

test('a node that cannot be read costs only itself, and an empty tree nothing', async () => {
  const locations = { 1: { ID: 1, name: 'Hotel', level: 1, children: [null, floor] }, 2: [], 3: null }
  const { roomLocations } = await startApp(() => ({ success: true, locations }))
  vi.spyOn(console, 'warn').mockReturnValue()
  await roomLocations.load()
  expect(roomLocations.find(7)?.name).toBe('Room 204')
  expect(roomLocations.get(2)).toBeUndefined()
})

test('an approval that is switched off is so as a text, too', async () => {
  // As a text '0' is truthy and could pass for a set permission, so `readFields` has to turn it
  // into the number 0.
  const categories = { 1: { ID: 1, name: 'Hotel', level: 1, approvalPermission: '0' } }
  const { handbookCategories } = await startApp(() => ({ success: true, categories }))
  await handbookCategories.load()
  expect(handbookCategories.get(1)?.approvalPermission).toBe(0)
})

test('the stored answer shows first, and the fresh one also replaces the default category', async () => {
  const answer = (defaultID: number) => ({
    success: true,
    categories: root(floor),
    defaultCategories: { 1: defaultID },
  })
  await (await startApp(() => answer(2))).taskCategories.load()
  // The second run must not start before the first one's answer is in the store.
  await vi.waitUntil(() => localStorage.length > 0)
  const fresh = new DeferredWithUpdate<object>()
  // The server stays silent until `fresh` is resolved, so the first load can be served only from
  // the store.
  const { taskCategories } = await startApp(() => fresh.promise)

  await taskCategories.load()
  expect(taskCategories.getDefaultCategory('1')).toBe(2)
  fresh.resolve(answer(7))
  await vi.waitFor(() => expect(taskCategories.getDefaultCategory(1)).toBe(7))
  // The flag has to leave category 2 as well as reach category 7.
  expect([2, 7].map((ID) => taskCategories.find(ID)?.isDefault)).toEqual([false, true])
})

test.each([
  ['a dropped connection', drop],
  ['a refusal', () => ({ success: false })],
  ['an empty answer', () => null],
])('after %s the first read rejects, and the next load tries again', async (_case, fail) => {
  const respond = vi
    .fn<() => unknown>(() => ({ success: true, locations: root() }))
    .mockImplementationOnce(fail)
  const { roomLocations } = await startApp(respond)
  // The dropped connection fails the request itself. The other two answers arrive but do not
  // count, and `readThroughStore` turns them into an error.
  await expect(roomLocations.load()).rejects.toThrow()
  expect(roomLocations.hasFailed).toBe(true)

  // After a failure `load` swaps the rejected promise for a new one and reads again.
  await roomLocations.load()
  expect(roomLocations.get(1)?.name).toBe('Hotel')
})

test('whoever asks after a failure that has mended itself gets the data', async () => {
  const respond = vi
    .fn<() => unknown>(() => ({ success: true, locations: root() }))
    .mockImplementationOnce(drop)
  const { roomLocations } = await startApp(respond)
  await expect(roomLocations.load()).rejects.toThrow()
  // An accepted answer also replaces the rejected promise; without that, the `load` below would
  // reject although there is data.
  await roomLocations.refresh()
  await expect(roomLocations.load()).resolves.toBeDefined()
})

test('what needs no `success` at the first read needs none after a failure', async () => {
  const respond = vi.fn<() => unknown>(() => ({ 4: { name: 'Front desk' } })).mockImplementationOnce(drop)
  const { apiPartners } = await startApp(respond)
  await expect(apiPartners.load()).rejects.toThrow()
  await apiPartners.refresh()
  expect(apiPartners.data.partners).toEqual({ 4: { name: 'Front desk' } })
  // An explicit refusal is turned down even here, where answers without `success` count, and the
  // partners from before stay.
  respond.mockReturnValue({ success: '0' })
  await apiPartners.refresh()
  expect(apiPartners.data.partners).toEqual({ 4: { name: 'Front desk' } })
})

test('a hotel that is gained while the app is open brings its own', async () => {
  const respond = vi.fn<() => unknown>(() => ({ success: true, locations: root() }))
  const { roomLocations } = await startApp(respond)
  const { zubs } = await import('@/core/zubs/zubs')
  const zub = (ID: number) => ({ ID, name: '', products: [], users: {}, groups: {} })
  // Set before the load, so that gaining the second hotel is the one change after the service has
  // begun to listen.
  zubs.set({ 1: zub(1) })
  await roomLocations.load()

  respond.mockReturnValue({
    success: true,
    locations: { ...root(), 2: { ID: 20, name: 'Resort', level: 1 } },
  })
  zubs.set({ 1: zub(1), 2: zub(2) })
  // `get` goes by the key in the answer, here 2, and not by the root's own ID, which is 20.
  await vi.waitFor(() => expect(roomLocations.get(2)?.name).toBe('Resort'))
})

test('only its exact cache key refreshes a service, which keeps its data until the server has answered', async () => {
  const respond = vi.fn<() => unknown>(() => ({ success: true, locations: root() }))
  const { roomLocations, rootBus, requests } = await startApp(respond)
  await roomLocations.load()

  respond.mockReturnValue({ success: true, locations: root(floor) })
  // Keys are compared whole, so 'locationsOld' does not match 'locations'. The first load and one
  // refresh make the two requests.
  rootBus.emit('cacheUpdated', ['locationsOld', 'repairTypes'])
  rootBus.emit('cacheUpdated', ['locations'])
  await vi.waitFor(() => expect(roomLocations.find(7)).not.toBeNull())
  expect(requests).toHaveLength(2)

  respond.mockImplementation(drop)
  await roomLocations.refresh()
  expect(roomLocations.find(7)).not.toBeNull()
  respond.mockReturnValue({ success: true, locations: root() })
  // The failed refresh left a retry open, and coming online sets it off.
  dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(roomLocations.find(7)).toBeNull())
})

test('who is away is asked anew each day, and is back after the last one', async () => {
  // Only `Date` is faked; the timers that `waitFor` needs keep running.
  vi.useFakeTimers({ now: new Date(2027, 0, 19, 12), toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  const onDay = (day: number) => ({
    startTime: Date.UTC(2027, 0, day) / 1000,
    endTime: Date.UTC(2027, 0, day) / 1000,
  })
  const respond = vi.fn<() => unknown>(() => ({ success: true, absence: { 7: onDay(19) } }))
  const { rootBus } = await startApp(respond)
  const { absenceInfo } = await import('./absenceInfo')
  const { user } = await import('@/core/session/user')
  const { startDays } = await import('@/lib/dates/currentTime')
  vi.spyOn(user, 'isLoggedIn').mockReturnValue(true)
  startDays()
  const away = () => [7, 8].filter((ID) => absenceInfo.isAbsent(ID))
  await absenceInfo.refresh()
  // The first `isAbsent` also starts the watch on the hour, which must be in place before the
  // clock moves on.
  expect(away()).toEqual([7])

  respond.mockImplementation(drop)
  // The watch compares hours, so the new time must not be 12 o'clock again, or nothing would be
  // asked.
  vi.setSystemTime(new Date(2027, 0, 20, 8))
  rootBus.emit('readAnew')
  // The refresh has failed and the record of member 7 is still held. What rules it out is its last
  // day, the 19th, which lies before the start of the 20th.
  expect(away()).toEqual([])
  respond.mockReturnValue({ success: true, absence: { 8: onDay(20) } })
  dispatchEvent(new Event('online'))
  await vi.waitFor(() => expect(away()).toEqual([8]))
})

test('a type node tells "not public" from "not set"', async () => {
  const types = root(
    { ID: 2, isPublic: '0', config: { needsResult: '1', finishType: '0' } },
    { ID: 3, isPublic: null },
  )
  const { repairType } = await startApp(() => ({ success: true, types }))
  await repairType.load()
  // The text '0' becomes 0 and a flag missing from the config counts as 0, whereas a null
  // `isPublic` and a missing config stay null.
  expect(repairType.find(2)).toMatchObject({
    isPublic: 0,
    config: { needsResult: 1, needsAcception: 0, finishType: 0 },
  })
  expect(repairType.find(3)).toMatchObject({ isPublic: null, config: null })
})

test('a read-only template category is dropped with its subtree, from a copy', async () => {
  const { templateCategories } = await startApp(() => ({ success: true, news: root(floor), readOnly: ['2'] }))
  await templateCategories.load()
  expect(templateCategories.get(1, 'news', true)?.children).toEqual([])
  // Room 204 hangs below the read-only floor 2. That it is still found shows that the filtered
  // tree did not cut the original.
  expect(templateCategories.find(7, 'news')?.name).toBe('Room 204')
})

test('a handbook category inherits the nearest default template', async () => {
  const categories = root({ ...floor, defaultTemplateID: '40' })
  const { handbookCategories } = await startApp(() => ({ success: true, categories }))
  await handbookCategories.load()
  // The path to 7 is 1, 2, 7, and the last node on it with a template is 2, which gives 40. The
  // root has none above it, and 99 has no path.
  expect([7, 1, 99].map((ID) => handbookCategories.findDefaultTemplateID(ID))).toEqual([40, false, false])
  expect(handbookCategories.findByDefaultTemplate(40).map((node) => node.ID)).toEqual([2])
})
