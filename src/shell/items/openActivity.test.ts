/*
 * Opens items through the app's router and history and checks the address that results. Each test
 * begins with `/home` and then a filtered news list, so there is a list to return to and a screen
 * before it. The last opened item is kept in the module and outlives a test.
 */
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { rootBus } from '@/lib/rootBus'
import { openAction } from './openAction'
import { lastOpenedAcivity, openActivity } from './openActivity'

const address = () => router.currentRoute.value.fullPath
const news = { itemType: 'news', ID: 7 }

beforeAll(() => {
  // The catch-all route with an empty component lets the router accept these addresses without the
  // app's screens.
  router.addRoute({ path: '/:any(.*)', component: { render: () => null } })
  appHistory.start(() => undefined)
})

beforeEach(async () => {
  await router.push('/home')
  await router.push('/news?filter=my')
})

afterEach(() => vi.useRealTimers())

it('leaves one history entry for the list, which leads back to the opened entry', async () => {
  await openActivity({ ...news, listPos: 20 })
  expect(address()).toBe('/news/detail/7')
  await appHistory.goBack()
  expect(address()).toBe('/news?filter=my&listPos=20&lastEntry=7')
  await appHistory.goBack()
  expect(address()).toBe('/home')
})

it('changes nothing when a listener objects, the item has no route, or the tap was on a link', async () => {
  // `once` uses the listener up on the first opening, so the two calls after it have to be stopped
  // by their own causes.
  rootBus.once('openingActivity', (event) => event.preventDefault())
  await openActivity(news)
  await openActivity({ itemType: 'unheardOf', ID: 7 })
  const link = Object.assign(document.createElement('a'), { href: '#elsewhere' })
  const event = new MouseEvent('mousedown')
  // Dispatching gives the event the link as its target, which is what `openActivity` examines.
  link.dispatchEvent(event)
  await openActivity(news, { event })
  expect(address()).toBe('/news?filter=my')
})

it('carries a report and the sort along, encoded', async () => {
  await openActivity({
    itemType: 'moment',
    ID: 9,
    reviewReport: true,
    commentID: 5,
    created: 100,
    sort: 'a&b',
  })
  expect(address()).toBe('/moments/9?reportedMoment=9&reportedComment=5&reportTime=100&sort=a%26b')
})

it('remembers the item for 20 s after its latest opening', async () => {
  // Only `Date` is faked, since the 20 s are measured with it; real timers keep running. The
  // second opening starts the count anew: at 19,999 ms after it the item is still known, though
  // 34,999 ms have passed since the first, and at exactly 20,000 ms it is gone.
  vi.useFakeTimers({ toFake: ['Date'] })
  await openActivity(news)
  vi.advanceTimersByTime(15_000)
  await openActivity(news)
  vi.advanceTimersByTime(19_999)
  expect(lastOpenedAcivity()).toMatchObject({ itemType: 'news', itemID: 7 })
  vi.advanceTimersByTime(1)
  expect(lastOpenedAcivity()).toBeNull()
})

it('asks the server for the item behind an action', async () => {
  const requests = fakeServer(() => ({ item: news }))
  await openAction(3, true)
  expect(requests).toMatchObject([{ path: 'fwd.json', body: { actionID: 3, safe: true } }])
  expect(address()).toBe('/news/detail/7')
})
