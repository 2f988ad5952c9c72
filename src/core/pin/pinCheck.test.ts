/*
 * Tests when the PIN lock opens, stays away or returns. Each test starts a fresh app with its own
 * zub settings, moves the clock, calls pinCheck.run() and counts the open dialogs. The lock is
 * opened before run() returns, so the count needs no waiting; only what follows an answer or a
 * dismissal does.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { freshApp } from '@/core/session/testing/freshApp'

beforeEach(() => localStorage.clear())
afterEach(() => vi.useRealTimers())

/** The member is in the groups 1 and 2. */
async function setUp(settings: object) {
  // Only the date is faked, so real timers and promises still run and flushPromises can finish.
  vi.useFakeTimers({ toFake: ['Date'] })
  const app = await freshApp({
    'zub/current.json': { success: true, zub: { ID: 5, mobilePinExpiration: '10', ...settings } },
  })
  await app.logIn()
  // pinCheck keeps its lock, cool-down and forced state in module variables, so it is loaded only
  // once the fresh app stands.
  return { ...app, ...(await import('./pinCheck')), ...(await import('@/ui/dialogs/dialogs')) }
}

// The default limit is 10 minutes, so 9 pass and 11 lock. With "0" the return itself is enough,
// even after no idle time. Group IDs may come as text or as numbers, and an empty "notGroups" list
// exempts nobody.
it.each([
  { settings: {}, idleMinutes: 9, locks: false },
  { settings: {}, idleMinutes: 11, locks: true },
  { settings: { mobilePinExpiration: 'false' }, idleMinutes: 11, locks: false },
  { settings: { mobilePinExpiration: '' }, idleMinutes: 11, locks: false },
  { settings: { mobilePinExpiration: '0' }, idleMinutes: 0, locks: true },
  {
    settings: { mobilePinGroupSetting: 'onlyGroups', mobilePinGroupList: ['2'] },
    idleMinutes: 11,
    locks: true,
  },
  {
    settings: { mobilePinGroupSetting: 'onlyGroups', mobilePinGroupList: ['3'] },
    idleMinutes: 11,
    locks: false,
  },
  {
    settings: { mobilePinGroupSetting: 'notGroups', mobilePinGroupList: [2] },
    idleMinutes: 11,
    locks: false,
  },
  { settings: { mobilePinGroupSetting: 'notGroups', mobilePinGroupList: [] }, idleMinutes: 11, locks: true },
])('with $settings after $idleMinutes idle minutes: $locks', async ({ settings, idleMinutes, locks }) => {
  const { pinCheck, dialogs } = await setUp(settings)
  vi.advanceTimersByTime(idleMinutes * 60_000)
  pinCheck.run()
  expect(dialogs.stack).toHaveLength(locks ? 1 : 0)
})

// The last column says whether the lock stays away, not the member. A tap counts as activity only
// while the page is visible: one that arrives before the page is reported visible again must not
// hide the 11 minutes of absence.
it.each([
  ['a tap ahead of the word of the return', 11, false],
  ['a clock that was set back', -60, false],
  ['a tap at work', 11, true],
])('after %s, the lock is kept away: %s', async (_case, minutes, isAway) => {
  const { pinCheck, dialogs } = await setUp({})
  const { trackActivity } = await import('@/core/session/activity')
  trackActivity()
  const setHidden = (hidden: boolean) => {
    vi.spyOn(document, 'hidden', 'get').mockReturnValue(hidden)
    document.dispatchEvent(new Event('visibilitychange'))
  }
  if (!isAway) setHidden(true)
  vi.setSystemTime(Date.now() + minutes * 60_000)
  if (minutes > 0) document.body.click()
  if (!isAway) setHidden(false)
  pinCheck.run()
  expect(dialogs.stack).toHaveLength(isAway ? 0 : 1)
})

// The cool-down after a PIN lasts 5 seconds. A clock set back by an hour must not prolong it.
it.each([
  [4, 0],
  [6, 1],
  [-3600, 1],
])(
  'opens again on a return that the clock puts %i seconds after the last PIN: %i',
  async (seconds, locks) => {
    const { pinCheck, dialogs } = await setUp({ mobilePinExpiration: '0' })
    pinCheck.run(true)
    dialogs.top?.close({ pin: '1234' })
    await flushPromises()
    vi.setSystemTime(Date.now() + seconds * 1000)
    pinCheck.run()
    expect(dialogs.stack).toHaveLength(locks)
  },
)

it('comes back until it is answered, and then not for a refresh of the settings', async () => {
  const { pinCheck, dialogs, zubGlobals } = await setUp({ mobilePinExpiration: '0' })
  pinCheck.run(true)
  pinCheck.run(true)
  expect(dialogs.stack).toHaveLength(1)
  // A dismissal without an answer leaves the lock forced, so check() opens it again at once.
  dialogs.dismissAll('cancel', { force: true })
  await flushPromises()
  expect(dialogs.stack).toHaveLength(1)

  dialogs.top?.close({ pin: '1234' })
  await flushPromises()
  // Moves past the cool-down, which would otherwise hide a lock opened by the refresh.
  vi.advanceTimersByTime(6000)
  await zubGlobals.refresh()
  expect(dialogs.stack).toHaveLength(0)
})
