/*
 * Takes the edit lock through a form's life against a fake server on fake time, and compares the
 * order of the requests. An effect scope plays the form, so stopping it is what closes the form.
 * The module under test keeps what is held in one set for all tests, so every form here is
 * stopped, with time for its last request, before its test ends.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { fakeServer } from '@/core/http/fakeServer'
import { appHistory } from '@/core/navigation/appHistory'
import { rootBus } from '@/lib/rootBus'
import { Cancellable } from '@/lib/eventBus'
import { dialogs } from '@/ui/dialogs/dialogs'
import { usePostWriteLock, type LockTarget } from './postWriteLock'

const pass = (ms = 10) => vi.advanceTimersByTimeAsync(ms)

function openForm(target: Partial<LockTarget> = {}, lockAnswer: unknown = { success: true }) {
  // With its slash, the ending does not match `postWriteLock/unlock`, which succeeds whatever the
  // lock was told.
  const requests = fakeServer(({ path }) => (path.endsWith('/lock') ? lockAnswer : { success: true }))
  const form = effectScope()
  form.run(() =>
    usePostWriteLock(() => ({ itemType: 'news', itemID: 4, zubID: 1, isLocked: false, ...target })),
  )
  return { form, requests, sent: () => requests.map(({ path }) => path.replace('postWriteLock/', '')) }
}

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test.each([
  [false, ['lock', 'unlock']],
  [true, ['lock', 'refreshLock', 'refreshLock', 'unlock']],
])('with renewal %s the lock is given back once, when the form really ends', async (renew, expected) => {
  const { form, requests, sent } = openForm({ renew })
  // Renewals fall due at 60 and 120 seconds. The page hides at 121, which makes two.
  await pass(61_000)
  rootBus.emit('beforeGoBack', new Cancellable(), { curUrl: '/form', prevUrl: '/list' })
  await pass(60_000)
  window.dispatchEvent(new Event('pagehide'))
  // The lock went with `pagehide`, so this must not send a second `unlock`. The wait after it
  // would show a renewal that still ran.
  form.stop()
  await pass(120_000)
  expect(sent()).toEqual(expected)
  expect(requests[0]?.body).toEqual({ itemType: 'news', itemID: 4, zubID: 1 })
})

// A refusal because the item is already locked counts as taken, so it is followed by a release.
// After any other refusal there is nothing to give back.
test.each([
  [{ success: true }, ['lock', 'unlock']],
  [{ success: false, error: 'item already locked' }, ['lock', 'unlock']],
  [{ success: false, error: 'no rights' }, ['lock']],
])('the answer %o arrives after the form was left', async (answer, expected) => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  const { form, sent } = openForm({}, new Promise((resolve) => setTimeout(resolve, 500, answer)))
  form.stop()
  await pass(1000)
  expect(sent()).toEqual(expected)
})

test.each([
  [false, ['lock', 'unlock', 'unlock']],
  [true, ['lock', 'unlock', 'lock']],
])(
  'a lock that was left offline goes with the network, unless the form is open again: %s',
  async (isOpenAgain, expected) => {
    vi.spyOn(console, 'error').mockImplementation(() => undefined)
    let isOnline = true
    const requests = fakeServer(() =>
      isOnline ? { success: true } : Promise.reject(new TypeError('Failed to fetch')),
    )
    const open = () => {
      const form = effectScope()
      form.run(() => usePostWriteLock(() => ({ itemType: 'idea', itemID: 5, zubID: 1, isLocked: false })))
      return form
    }
    const form = open()
    await pass()
    isOnline = false
    form.stop()
    await pass()
    isOnline = true
    // The release is still being retried. Once the same item is held again, it must send nothing,
    // or it would take the lock from the new form.
    const again = isOpenAgain ? open() : undefined
    await pass(60_000)
    expect(requests.map(({ path }) => path.replace('postWriteLock/', ''))).toEqual(expected)
    again?.stop()
    await pass()
  },
)

test.each([
  ['edit', ['lock'], 0],
  ['cancel', [], 1],
])('answering "%s" about an item that someone else is editing', async (id, expected, stepsBack) => {
  const goBack = vi.spyOn(appHistory, 'goBack').mockResolvedValue('moved')
  const { form, sent } = openForm({ isLocked: true })
  await pass()
  expect(sent()).toEqual([])
  dialogs.top?.close({ id })
  await pass()
  expect(sent()).toEqual(expected)
  expect(goBack).toHaveBeenCalledTimes(stepsBack)
  form.stop()
  await pass()
})
