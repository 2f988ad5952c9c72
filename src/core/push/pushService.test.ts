/*
 * Drives the push service through `start` and checks what reaches the server. In the first two
 * tests a faked answer carries the header that asks for a registration, once without a push
 * facility and once with a token that cannot be had; the request that got this answer must still
 * deliver its data. The third test holds a registration open and logs out meanwhile, to pin the
 * order of the two requests.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, expect, it, vi } from 'vitest'
import { errorReporter } from '@/core/errors/errorReporter'
import { ajax } from '@/core/http/ajax'
import { fakeServer } from '@/core/http/fakeServer'
import { freshApp } from '@/core/session/testing/freshApp'
import { rootBus } from '@/lib/rootBus'
import { pushFacility } from '@/platform/push/pushFacility'
import { pushService } from './pushService'

const handlers = { open: vi.fn(), reloadNotifications: vi.fn() }

const serverAskingToRegister = () =>
  fakeServer(() => Response.json({ rooms: 12 }, { headers: { 'x-reregister-push': '1' } }))

afterEach(() => vi.restoreAllMocks())

it('leaves a change of country and the wish to register alone where there is no push facility', async () => {
  const requests = serverAskingToRegister()
  const uses = [vi.spyOn(pushFacility, 'setHost'), vi.spyOn(pushFacility, 'getToken')]
  pushService.start(handlers)

  rootBus.emit('countryCodeChange')
  await expect(ajax('rooms').get()).resolves.toEqual({ rooms: 12 })
  for (const use of uses) expect(use).not.toHaveBeenCalled()
  // `start` returned before it subscribed to anything, so the one request is the call for the
  // rooms itself.
  expect(requests).toHaveLength(1)
})

it('delivers the answer that asked for a registration, also when that fails', async () => {
  const requests = serverAskingToRegister()
  vi.spyOn(pushFacility, 'isAvailable', 'get').mockReturnValue(true)
  vi.spyOn(pushFacility, 'getToken').mockRejectedValue(new Error('No push token'))
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const report = vi.spyOn(errorReporter, 'report')
  pushService.start(handlers)

  await expect(ajax('rooms').get()).resolves.toEqual({ rooms: 12 })
  // The answer does not wait for `register`, so the report may follow later. Without a token
  // `register` stops before it tells the server, hence still one request.
  await vi.waitFor(() => expect(report).toHaveBeenCalledOnce())
  expect(requests).toHaveLength(1)
})

it('signs off only after a registration that is still under way', async () => {
  let answer: (body: object) => void = () => undefined
  const app = await freshApp({
    'pushService/registerMobileClient': () => new Promise((resolve) => (answer = resolve)),
    'pushService/removeMobileClient': { success: true },
  })
  const fresh = await import('./pushService')
  // Imported after `freshApp`, like the service, so that the spies sit on the very object this
  // service uses.
  const { pushFacility: facility } = await import('@/platform/push/pushFacility')
  vi.spyOn(facility, 'isAvailable', 'get').mockReturnValue(true)
  vi.spyOn(facility, 'getToken').mockResolvedValue('token')
  fresh.pushService.start(handlers)
  await app.logIn()
  await vi.waitUntil(() => app.requestsTo('pushService/registerMobileClient').length)

  // Awaited only at the end, since the removal stays behind the open registration until `answer`
  // is called.
  const logout = app.user.setLoggedOut()
  await flushPromises()
  expect(app.requestsTo('pushService/removeMobileClient')).toEqual([])
  answer({ success: true })
  await vi.waitUntil(() => app.requestsTo('pushService/removeMobileClient').length)
  await logout
})
