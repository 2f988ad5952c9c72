/*
 * Pins down what `useItemAction` does when the answer to an action is late, lost or never comes.
 * The tests hand it a `send` and, where needed, an `ask`, a `findOut` that looks up whether the
 * action took effect, and an `after` for its success. They then move a fake clock and look at
 * `isBusy`, the calls and the stack of dialogs. That stack is shared by the tests, so one that
 * leaves a dialog open has to dismiss it at its end.
 */
import { effectScope } from 'vue'
import { expect, test, vi } from 'vitest'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { missing, there } from '@/core/errors/outcome'
import { ajax } from '@/core/http/ajax'
import { fakeServer } from '@/core/http/fakeServer'
import { HttpFailure } from '@/core/http/request'
import { transport } from '@/core/http/transport'
import { dialogs } from '@/ui/dialogs/dialogs'
import { useItemAction } from './useItemAction'

// Set for the whole file: the waits cost no real time, and nothing timed happens until a test
// advances the clock.
vi.useFakeTimers()

/**
 * Carries the request alone and no response, which is how a lost answer looks to the action.
 */
const noAnswer = () => new HttpFailure({ method: 'POST', url: 'user/changePin' })

test('a lost answer is told once it has kept the member waiting, and taken back when it was done after all', async () => {
  const after = vi.fn()
  // The first lookup fails like the sending did; later ones find that the action was done.
  const findOut = vi.fn(() => Promise.resolve(there(true))).mockRejectedValueOnce(noAnswer())
  const action = { send: () => Promise.reject(noAnswer()), findOut, after }
  // The scope plays the part of the component that shows the row, so that the test can end it
  // while the action is still open.
  const row = effectScope()
  const change = row.run(() => useItemAction(action))
  void change?.run(undefined)

  // After one second the member sees no more than a busy item; after three in all the dialog is
  // up.
  await vi.advanceTimersByTimeAsync(1000)
  expect([change?.isBusy, dialogs.stack.length]).toEqual([true, 0])
  await vi.advanceTimersByTimeAsync(2000)
  expect(dialogs.top?.props).toMatchObject({ config: { headline: 'No connection' } })
  expect(after).not.toHaveBeenCalled()
  // The list has been read anew meanwhile, and does without it.
  row.stop()
  // Although its scope has ended, the action goes on looking: it calls `after` once and takes its
  // dialog back.
  await vi.advanceTimersByTimeAsync(5000)
  expect(after).toHaveBeenCalledOnce()
  expect(dialogs.stack).toEqual([])
})

test('what is found late of a try says nothing once the action has been sent again', async () => {
  const send = vi.fn().mockRejectedValueOnce(noAnswer()).mockResolvedValue('done')
  // The lookups fail, then find nothing, then find it done. The last result could be taken for a
  // late success of the first try.
  const findOut = vi.fn().mockRejectedValueOnce(noAnswer()).mockResolvedValueOnce(missing)
  findOut.mockResolvedValue(there('done'))
  const after = vi.fn()
  const change = effectScope().run(() => useItemAction({ send, findOut, after }))
  // The first round ends with a lost answer after 3 seconds. The second sends again with success
  // and leaves 60 seconds for leftover lookups to show up.
  for (const seconds of [3, 60]) {
    void change?.run(undefined)
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    dialogs.dismissAll('cancel', { force: true })
  }
  // Two sendings but one `after`: the success of the second try is not reported twice.
  expect([send.mock.calls.length, after.mock.calls.length]).toEqual([2, 1])
})

test('an action whose answer never comes is given up and looked up, so that the item can go on', async () => {
  // The server never answers, so nothing but the action's own time limit can end the wait.
  const seen = fakeServer(() => new Promise(() => undefined))
  const after = vi.fn()
  const action = {
    send: () => ajax('tasks2/doAction').post(),
    findOut: () => Promise.resolve(there(true)),
    after,
  }
  const change = effectScope().run(() => useItemAction(action))
  void change?.run(undefined)
  // What others send meanwhile may take its time.
  void ajax('analytics/export/data').post()
  // The limit lies between 29 and 31 seconds: just before it the item is still busy, just after it
  // `findOut` has settled the matter without a dialog.
  await vi.advanceTimersByTimeAsync(29_000)
  expect([change?.isBusy, after.mock.calls.length]).toEqual([true, 0])
  await vi.advanceTimersByTimeAsync(2000)
  expect([change?.isBusy, after.mock.calls.length, dialogs.stack]).toEqual([false, 1, []])
  // It must not arrive after the member has taken the step back.
  const givenUp = seen.filter(({ signal }) => signal?.aborted)
  // Just the action's own request is aborted; the export that was sent beside it goes on.
  expect(givenUp.map(({ path }) => path)).toEqual(['tasks2/doAction'])
})

test('what has not been done is told by the name of its item, for two at a time, and wherever the member is', async () => {
  // A rejected fetch, unlike the silent server above, fails at once.
  fakeServer(() => Promise.reject(new TypeError('Failed to fetch')))
  const send = (_: { title: string }) => ajax('tasks2/doAction').post()
  const findOut = () => Promise.resolve(missing)
  for (const title of ['Tap drips', 'Lamp is out']) {
    // Each title gets an action of its own, so that both are open at the same time and their
    // dialogs have to be told apart.
    const action = effectScope().run(() => useItemAction({ send, findOut }, vi.fn()))
    void action?.run({ title })
  }
  // At first the server may still be at work on it.
  for (const [seconds, words] of [
    [3, 'this may have been done'],
    [15, 'Something went wrong'],
  ] as const) {
    // The steps add up: the first look is at 3 seconds, the second at 18. By then the cautious
    // words have given way to a plain failure in the same two dialogs.
    await vi.advanceTimersByTimeAsync(seconds * 1000)
    const text = expect.stringContaining(words) as string
    expect(dialogs.stack.map(({ props }) => props)).toMatchObject([
      { config: { headline: 'No connection: Tap drips', text } },
      { config: { headline: 'No connection: Lamp is out', text } },
    ])
  }
  dialogs.dismissAll('cancel', { force: true })
})

test('an answer that was lost before the step is none of the step, which has failed', async () => {
  const send = vi.fn()
  // The answer is lost while asking, before anything of the step itself has gone out.
  const ask = () => Promise.reject(new LostAnswer(noAnswer(), 'change'))
  const change = effectScope().run(() => useItemAction({ ask, send }))
  await change?.run({ title: 'Room 204' })
  const text = 'No Internet Connection (offline mode)'
  // The headline is that of a failure and not "No connection", since there is no doubt whether the
  // step was done: `send` was never called.
  expect(dialogs.top?.props).toMatchObject({ config: { headline: 'Action Failure: Room 204', text } })
  expect(send).not.toHaveBeenCalled()
  dialogs.dismissAll('cancel', { force: true })
})

test('a photo that begins to go out with an action may take longer than that', async () => {
  fakeServer(() => new Promise(() => undefined))
  const settled = vi.fn()
  // An upload is recognised below `ajax`, as this one goes straight to the transport with form
  // data.
  const upload = () => transport.send({ method: 'POST', url: '/upload', data: new FormData() })
  const change = effectScope().run(() => useItemAction({ send: () => upload().finally(settled) }))
  void change?.run(undefined)
  await vi.advanceTimersByTimeAsync(60_000)
  // After 60 seconds, well past the limit for other requests, the upload is neither settled nor
  // given up.
  expect([change?.isBusy, settled.mock.calls.length]).toEqual([true, 0])
})

test('after a lost answer the member is asked before the same is sent again, and not before anything else', async () => {
  const send = vi.fn((_: { ID: number }, _choice: { type: string }) => Promise.reject(noAnswer()))
  const choice = { type: 'figures' }
  // The copy gives each run a new object, so "the same" has to be judged by the content of the
  // choice and not by its identity.
  const adding = effectScope().run(() => useItemAction({ ask: () => Promise.resolve({ ...choice }), send }))
  const add = async (ID: number) => {
    void adding?.run({ ID })
    await vi.advanceTimersByTimeAsync(10)
    // The question has its words in `title`, the failure in `config.headline`. Spreading copes
    // with an empty stack, too.
    const { title, config } = { ...dialogs.top?.props } as { title?: string; config?: { headline: string } }
    // Cancelling also answers the question with no, so that run sends nothing.
    dialogs.dismissAll('cancel', { force: true })
    await vi.advanceTimersByTimeAsync(10)
    return title ?? config?.headline
  }
  expect(await add(1)).toBe('No connection')
  expect(await add(1)).toBe('Send it again?')
  expect(await add(2)).toBe('No connection')
  // The same item with another choice is another action, and no question comes first.
  choice.type = 'list'
  expect(await add(1)).toBe('No connection')
  // Four runs, three sendings: the one that led to the question was cancelled.
  expect(send).toHaveBeenCalledTimes(3)
})
