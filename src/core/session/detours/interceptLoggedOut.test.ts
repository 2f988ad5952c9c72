/*
 * Sends `ajax` requests through the interceptor to a fake server and checks how they end when an
 * answer carries cache hints, demands a step, reports a lost session or refuses the network. The
 * login, the interceptor and the catch-all route are set up once and shared by the tests. Openers
 * set by a test take the place of the screens, and `outcomeOf` turns a rejection into 'failed', so
 * outcomes compare as plain values.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { shallowRef } from 'vue'
import { START_LOCATION } from 'vue-router'
import { ajax } from '@/core/http/ajax'
import { fakeServer } from '@/core/http/fakeServer'
import { transport } from '@/core/http/transport'
import { router } from '@/core/navigation/router'
import { zubs } from '@/core/zubs/zubs'
import { DeferredWithUpdate } from '@/lib/DeferredWithUpdate'
import { rootBus } from '@/lib/rootBus'
import { dialogs } from '@/ui/dialogs/dialogs'
import { isOnline, setUpWaitForConnection } from '../connection'
import { userCore } from '../userCore'
import { setFollowUpOpener } from './confirmationDetour'
import { interceptLoggedOut } from './interceptLoggedOut'
import { setLoginOpener } from './loginDetour'

// `confirmationDetour` parks nothing while nobody is logged in.
userCore.setLoggedIn()
transport.intercept(interceptLoggedOut)
router.addRoute({ path: '/:any(.*)', component: {} })

const address = () => router.currentRoute.value.fullPath
const outcomeOf = (path: string) =>
  ajax(path)
    .get()
    .catch(() => 'failed')

beforeEach(() => router.push('/tasks?state=open'))
afterEach(() => vi.useRealTimers())

test.each([
  [999, 1],
  [1000, 0],
])(
  'with %i members, %i cache hints are passed on at once and the rest within half an hour',
  async (members, atOnce) => {
    // Only `setTimeout` is faked: with 999 members the hint comes with the answer, with 1000 it
    // waits for a timer that the 1,800,000 ms below must cover.
    vi.useFakeTimers({ toFake: ['setTimeout'] })
    vi.spyOn(zubs, 'getTotalUsers').mockReturnValue(members)
    fakeServer(() => Response.json({}, { headers: { 'x-quivora-cache-update': 'rights,meta' } }))
    const listener = vi.fn()
    rootBus.once('cacheUpdated', listener)

    await ajax('list').get()
    expect(listener).toHaveBeenCalledTimes(atOnce)
    vi.advanceTimersByTime(1_800_000)
    expect(listener).toHaveBeenCalledExactlyOnceWith(['rights', 'meta'])
  },
)

// The third request is not sent again even after the step, so completing it gives 3 + 2 = 5
// requests, and breaking it off leaves 3.
test.each([
  ['completes', ['first', 'second', 'failed'], 5],
  ['ends without completing', ['failed', 'failed', 'failed'], 3],
])(
  'requests wait above their screen for the privacy terms, until the member %s them',
  async (outcome, answers, count) => {
    let hasConfirmed = false
    const seen = fakeServer(({ path }) =>
      hasConfirmed ? path : Response.json({ reason: 'reconfirmPrivacy' }, { status: 401 }),
    )
    const step = new DeferredWithUpdate<void>()
    const open = vi.fn(() => step.promise)
    setFollowUpOpener(open)

    const requests = ['first', 'second', 'notifications.json'].map(outcomeOf)
    // All three must be refused before the server changes its answer; one that came later would
    // succeed without ever being parked.
    await vi.waitUntil(() => seen.length === 3)
    await flushPromises()
    hasConfirmed = true
    if (outcome === 'completes') step.resolve()
    else step.reject(new Error('Logged out'))

    expect(await Promise.all(requests)).toEqual(answers)
    expect(open).toHaveBeenCalledExactlyOnceWith('reconfirmPrivacy')
    expect(seen).toHaveLength(count)
    expect(address()).toBe('/tasks?state=open')
  },
)

test('requests that meet the end of the session go on after one new login', async () => {
  userCore.update({ ID: 7 })
  ajax.setSI('old')
  const hasLoggedIn = new DeferredWithUpdate<void>()
  fakeServer(async ({ path, headers }) => {
    if (headers.get('X-Si') === 'new') return path
    // This request leaves with the old session but is refused only after the new login. It must
    // then be sent again without opening a second login.
    if (path === 'late') await hasLoggedIn.promise
    return Response.json({ error: 'no user logged in' }, { status: 401 })
  })
  const open = vi.fn(() => {
    ajax.setSI('new')
    return Promise.resolve()
  })
  setLoginOpener(open)

  const late = outcomeOf('late')
  expect(await Promise.all(['first', 'second'].map(outcomeOf))).toEqual(['first', 'second'])
  hasLoggedIn.resolve()
  expect(await late).toBe('late')
  expect(open).toHaveBeenCalledOnce()
})

test('without a network, an answer to what was sent before is no sign of one', async () => {
  setUpWaitForConnection()
  let answer: () => void = () => undefined
  fakeServer(({ path }) => path === 'later' || new Promise((resolve) => (answer = () => resolve(path))))
  const early = outcomeOf('early')
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  // Going offline sets `lostAt`. The answer to 'early', sent before that, is ignored by
  // `noteAnswer`, while 'later' was sent after it and proves a connection, although the browser
  // still reports none.
  dispatchEvent(new Event('offline'))
  answer()
  await early
  expect(isOnline()).toBe(false)
  await outcomeOf('later')
  expect(isOnline()).toBe(true)
})

test('a start on home shows no dialog for a locked network', async () => {
  await router.push('/home')
  // The router reports `START_LOCATION` until its first navigation is done, so the current route
  // does not yet say that the app is heading for home.
  vi.spyOn(router, 'currentRoute', 'get').mockReturnValue(shallowRef(START_LOCATION))
  fakeServer(() => Response.json({ error: 'IP not allowed' }, { status: 403 }))
  expect(await outcomeOf('zub.json')).toBe('failed')
  expect(dialogs.stack).toEqual([])
})

test.each([
  ['tryAgain', 'first'],
  ['back', 'failed'],
])('two locked requests show one dialog; after "%s" the first ends as %s', async (id, expected) => {
  // `seen` already counts the request being answered: the first two are refused, and only a third,
  // the repeated 'first', gets its path back.
  const seen = fakeServer(({ path }) =>
    seen.length > 2
      ? path
      : Response.json({ error: 'IP not allowed', currentIP: '10.0.0.1' }, { status: 403 }),
  )

  const first = outcomeOf('first')
  // The second request fails at once instead of waiting, while the first stays open until the
  // dialog closes.
  expect(await outcomeOf('second')).toBe('failed')
  expect(dialogs.stack).toHaveLength(1)
  dialogs.top?.close({ id })

  expect(await first).toBe(expected)
})
