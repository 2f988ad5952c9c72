/*
 * Runs sendAfterLeaving against a fake server whose fault can be swapped in mid-test, and checks
 * what the toast says and what the server has stored in the end. leaveDuring plays the departure:
 * the answer and the call for leaving run side by side, and the fault strikes while both are under
 * way. The tests then set another fault and either run the toast's action or emit 'online' on
 * rootBus. The toast is shared, so it is hidden after each test.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, expect, test, vi } from 'vitest'
import { rootBus } from '@/lib/rootBus'
import { toast } from '@/ui/toast/toast'
import { answerServer, makeApi, ME, offline, questOf, statesOf } from '../../checklist/testing'
import { sendAfterLeaving, takeBack } from './sendAfterLeaving'

const NOT_SAVED = 'The answer could not be saved. Please try again.'
const working = () => undefined
const broken = () => Response.json({}, { status: 500 })
const refusing = () => Response.json({ errors: [{ key: 'expired' }] }, { status: 403 })

afterEach(toast.hide)

/** Leaves the screen while an answer is under way, which then meets the fault. */
async function leaveDuring(fault: () => unknown) {
  const server = answerServer()
  // sendAfterLeaving waits a tick before it subscribes. The flush holds the fault back meanwhile,
  // or a refusal could come before anyone listens.
  server.fault = () => flushPromises().then(fault)
  const api = makeApi([{}])
  // The answer itself rejects when the fault is an error, which must not end the test here.
  await Promise.allSettled([
    api.respond({ state: 'done', userID: ME }, questOf(api, 1)),
    sendAfterLeaving(api, 'room 204'),
  ])
  return { server, api }
}

test('an answer that arrives is not spoken of', async () => {
  await leaveDuring(working)
  expect(toast.current).toBeUndefined()
})

test.each([offline, broken])(
  'a failed answer is told, and can be sent from the message (%#)',
  async (fault) => {
    const { server } = await leaveDuring(fault)
    expect(toast.current?.text).toBe(NOT_SAVED)
    server.fault = working
    await toast.current?.action?.run()
    expect(server.stored).toMatchObject([{ questID: 1, state: 'done' }])
  },
)

test('it goes out by itself, once, when the network returns, and failed tries do not nag', async () => {
  const { server, api } = await leaveDuring(offline)
  // Clears the message of the first failure, so that a toast seen below can only come from a later
  // try.
  toast.hide()
  server.fault = broken
  rootBus.emit('online', true)
  await expect(api.retrySending()).rejects.toThrow()
  expect(toast.current).toBeUndefined()

  server.fault = working
  rootBus.emit('online', true)
  // The second event comes while the first try is still under way; one stored answer shows that it
  // is not sent twice.
  rootBus.emit('online', true)
  await vi.waitUntil(() => !api.getFailedRequests().length)
  expect(server.stored).toHaveLength(1)
})

test('a refusal at that later try is told, with nothing to send again', async () => {
  const { server } = await leaveDuring(offline)
  toast.hide()
  server.fault = refusing
  rootBus.emit('online', true)
  expect(await vi.waitUntil(() => toast.current)).toMatchObject({ text: NOT_SAVED, action: undefined })
})

test('a screen that opens the checklist again shows the answer, and decides alone what becomes of it', async () => {
  const { server } = await leaveDuring(offline)
  const reopened = makeApi([{}])
  reopened.carryOver(takeBack('room 204'))
  expect(statesOf(reopened)).toEqual(['done'])

  // The return of the network alone must not make the reopened checklist send.
  const sent = vi.fn()
  reopened.$on('sendResponse', sent)
  server.fault = working
  rootBus.emit('online', true)
  await flushPromises()
  expect(sent).not.toHaveBeenCalled()
})
