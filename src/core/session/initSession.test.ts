/*
 * Checks how the base-data answers become a logged-in session, what happens when they are
 * unusable, and what later causes a rebuild or a session check. Each test gets its app from
 * `freshApp`, which takes server answers keyed by path; a test that keeps that object can change
 * an entry after the login and so alter the next answer. Storage is emptied before each test,
 * because a stored answer would be used in place of the server's.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest'
import { anna, freshApp, noNetwork, session } from './testing/freshApp'

beforeEach(() => localStorage.clear())
afterEach(() => vi.useRealTimers())

const renamed = { success: true, zubs: [{ ID: 5, name: 'Bergblick' }] }

it('joins the answers into zubs with placeholders and counted groups', async () => {
  const { logIn, zubs, user } = await freshApp()
  // `isCache` is true although nothing was stored: it says only that fresh answers were not
  // demanded.
  expect(await logIn()).toEqual({ isCache: true })

  expect(zubs.getUser(8, 5)).toMatchObject({
    isDummy: true,
    states: ['noTasks', 'external'],
    isExternal: true,
  })
  expect(zubs.getUser(8)?.isExternal).toBeUndefined()
  expect(zubs.getUser(8, 9)).toBeUndefined()
  expect(zubs.getGroup(1)).toMatchObject({
    userCount: 2,
    externalUserCount: 1,
    userStatesCount: { noTasks: 1 },
  })
  expect([zubs.getUserCount(2), zubs.getUserCount(2, true), zubs.getTotalUsers()]).toEqual([1, 2, 2])

  expect(user.getSortedZubs().map(({ name }) => name)).toEqual(['Seeblick', 'Altstadt'])
  expect([user.hasProduct('ideas'), user.hasProduct('ideas', 2)]).toEqual([false, true])
  expect([user.getUserIsAdmin({ ID: 7 }, 5), user.getUserIsAdmin({ ID: 8 }, 5)]).toEqual([true, false])
  zubs.setHelpZubs({ 9: { ID: 9, name: 'Help', handbookRoot: { ID: 1 } } })
  expect(user.getModules()).toEqual(['news', 'handbook', 'tasks2'])
})

it('does without what is empty or cannot be read', async () => {
  const colleague = { userID: '8', homezubID: 5, isActivated: 1, managedBy: 7 }
  const { logIn, zubs, user } = await freshApp({
    'zub.json': {
      success: true,
      zubs: [null, { ID: 5, name: 'Seeblick', products: null, tmTools: [null, { key: 'glitch' }] }],
      names: null,
      helpZubs: null,
      lockedZubs: null,
    },
    'zub2user.json': { success: true, zub2user: { 5: { 0: null, 1: colleague } } },
    'group.json': { success: true, groups: [null, { ID: 1, zubID: 5, name: 'Desk', isPublic: 1 }] },
    'group2user.json': { success: true, group2user: [], user2group: null },
    'zub/current.json': { success: true, zub: { ID: 5, name: 'Seeblick', wording: null, dateformat: [] } },
  })
  vi.spyOn(console, 'warn').mockReturnValue()
  await logIn()
  // The second assembly runs in the same session, so it also refreshes the zub globals, and
  // `fresh` makes it skip the stored answers.
  await user.initSession(user.get(), { fresh: true })
  // The single ID 7 has become a list, and the member is found by the number 8 although the answer
  // gives the string '8'.
  expect(zubs.getUser(8)?.managedBy).toEqual([7])
  expect([zubs.size(), zubs.getName(5), zubs.getGroup(1)?.name]).toEqual([1, '', 'Desk'])
  expect(Object.keys(zubs.getTmTools())).toEqual(['glitch'])
  expect(user.getDateFormat().formats.time).toBe('HH:mm')
})

// The plain string has no `success`, so `readPart` treats it like a refusal. The answer about the
// current zub counts too, because the base data waits for the zub globals.
it.each([
  ['group.json', { success: false }],
  ['group.json', noNetwork],
  ['zub.json', 'a captive portal'],
  ['zub/current.json', noNetwork],
  ['zub/current.json', { success: false }],
])('fails when %s gives %j and nothing is cached', async (endpoint, answer) => {
  const { logIn, user } = await freshApp({ [endpoint]: answer })
  await expect(logIn()).rejects.toThrow('Loading data failed')
  expect(user.isLoggedIn()).toBe(false)
})

it('gets past a cached answer that is of no use', async () => {
  // The key is the member's ID, 7, followed by the path. The stored string has no `success`, so
  // the server is asked at once.
  localStorage.setItem('7zub.json', '"a captive portal"')
  const { logIn, zubs } = await freshApp()
  await logIn()
  expect(zubs.size()).toBe(2)
})

it('does not log a member back in who logged out meanwhile', async () => {
  const server: Record<string, unknown> = {}
  const { logIn, user } = await freshApp(server)
  await logIn()
  // The logout runs while this answer is under way. The held session then differs from the one the
  // assembly began with, and the renamed zub must not be published.
  server['zub.json'] = () => user.setLoggedOut().then(() => renamed)
  await expect(user.initSession(user.get(), { fresh: true })).rejects.toThrow()
  expect(user.isLoggedIn()).toBe(false)
})

it('builds from fresh answers at every base-data hint, but not right after the login', async () => {
  const server: Record<string, unknown> = {}
  const { logIn, zubs, rootBus } = await freshApp(server)
  await logIn()
  const { followBaseDataHints } = await import('./upkeep/baseDataRefresher')
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  followBaseDataHints()

  async function nameAfterHint(name: string, keys = ['rights', 'baseData']) {
    server['zub.json'] = { success: true, zubs: [{ ID: 5, name }] }
    rootBus.emit('cacheUpdated', keys)
    await flushPromises()
    await flushPromises()
    return zubs.get()[5]?.name
  }
  expect(await nameAfterHint('Too early')).toBe('Seeblick')
  vi.advanceTimersByTime(15_000)
  // Keys are compared whole: `baseDataSet` merely begins with `baseData` and causes no rebuild.
  expect(await nameAfterHint('Another key', ['baseDataSet'])).toBe('Seeblick')
  expect(await nameAfterHint('First')).toBe('First')
  expect(await nameAfterHint('Second')).toBe('Second')
})

it("sends what is refused for a member's former home again for the new one", async () => {
  const server: Record<string, unknown> = {}
  const { logIn, user, requestsTo, rootBus } = await freshApp(server)
  await logIn()
  const { interceptLoggedOut } = await import('./detours/interceptLoggedOut')
  const { ajax } = await import('@/core/http/ajax')
  const { transport } = await import('@/core/http/transport')
  transport.intercept(interceptLoggedOut)
  const readAnew = vi.fn()
  onTestFinished(rootBus.on('readAnew', readAnew))
  server['user/sessionInfo.json'] = { ...session, user: { ...anna, homezubID: '2' } }
  // The refusal carries no error text, so the detour for locked networks does not claim it.
  const refusal = () => Response.json({ success: false }, { status: 403 })
  // Refuses until the latest request names the new home, 2.
  server['news.json'] = () => (requestsTo('news.json').at(-1)?.headers.get('X-Zub') === '2' ? {} : refusal())
  server['ideas.json'] = refusal

  const answers = [1, 2].map(() => ajax('news.json').get())
  expect(await Promise.all(answers)).toEqual([{}, {}])
  await vi.waitUntil(() => readAnew.mock.calls.length)
  expect(user.get().homezubID).toBe(2)
  // What is refused after that has another reason.
  await expect(ajax('ideas.json').get()).rejects.toThrow()
  expect(requestsTo('ideas.json')).toHaveLength(1)
  // One check serves both parallel refusals, and the later one for `ideas.json` adds none.
  expect(requestsTo('user/sessionInfo.json').map(({ headers }) => headers.get('X-Zub'))).toEqual([''])
})

it('checks the session once after each UTC midnight', async () => {
  const { requestsTo } = await freshApp()
  const { startDailyCheck } = await import('./upkeep/dailyCheck')
  // From 23:50 UTC, nine minutes lead to 23:59, still without a check; another hour leads to
  // 00:59, past midnight, with exactly one.
  vi.useFakeTimers({ now: Date.UTC(2030, 0, 1, 23, 50) })
  startDailyCheck()
  await vi.advanceTimersByTimeAsync(9 * 60_000)
  expect(requestsTo('user/sessionInfo.json')).toHaveLength(0)
  await vi.advanceTimersByTimeAsync(60 * 60_000)
  expect(requestsTo('user/sessionInfo.json')).toHaveLength(1)
})
