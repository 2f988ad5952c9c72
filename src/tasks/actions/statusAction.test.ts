/*
 * Runs status actions against a fake server and checks what is posted, which outcome the caller
 * gets and what the member is told. The tests share one item, and the action under way is looked
 * up by item, so an action that never ended would reach into the tests after it.
 */
import { expect, it, onTestFinished, vi } from 'vitest'
import { errorHandler } from '@/core/errors/errorHandler'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { fakeServer } from '@/core/http/fakeServer'
import { rootBus } from '@/lib/rootBus'
import { dialogs } from '@/platform/dialogs'
import { toAction, toTask } from '../item/toTask'
import { plainAction, runningAction, setResultRequiredCallback, statusAction } from './statusAction'

const item = toTask({ taskID: 5, dayID: 2 })
/**
 * The IDs are strings, as on the wire; the `itemRead` event is expected to carry them as numbers.
 */
const done = { success: true, event: { taskID: '5', dayID: '2', eventID: '9', stateString: 'done' } }

it('posts an action once, however often it is tapped, and marks the item read', async () => {
  const seen = fakeServer(() => done)
  const onRead = vi.fn()
  onTestFinished(rootBus.on('itemRead', onRead))
  const action = toAction({ action: 'do', additionalFields: [] }, 7)

  // Both calls start before either is awaited, so the second meets the first still under way and
  // ends as `cancelled`.
  const outcomes = Promise.all([statusAction(item, action), statusAction(item, action)])
  // Read before the first await: the item has to be marked as busy synchronously, or a quick
  // second tap would slip through.
  expect(runningAction(item)).toBe('do')

  expect(await outcomes).toMatchObject([
    { status: 'changed', item: { stateString: 'done' } },
    { status: 'cancelled' },
  ])
  // An array has to match in length too, so a second post would fail here.
  expect(seen).toMatchObject([
    { path: 'tasks2/doAction', body: { action: 'do', taskID: 5, dayID: 2, userID: 7, loadActions: false } },
  ])
  expect(onRead).toHaveBeenCalledWith({ itemType: 'tmEvent', itemID: { taskID: 5, dayID: 2, eventID: 9 } })
})

it('reminds everybody through an endpoint of its own', async () => {
  const seen = fakeServer(() => done)
  expect((await statusAction(item, plainAction('remindAll'))).status).toBe('changed')
  expect(seen[0]?.path).toBe('tasks2/remindAll')
})

it('asks for a result first, and leaves the buttons enabled meanwhile', async () => {
  const seen = fakeServer(() => done)
  // The callback stands in for the result form. Until it calls `send`, nothing may be posted and
  // no action may count as running; what it passes on ends up in the request body.
  setResultRequiredCallback((_item, _action, send) => {
    expect(runningAction(item)).toBeUndefined()
    expect(seen).toEqual([])
    return send({ text: 'New washer', ticket: 'abc' })
  })
  await statusAction(item, toAction({ action: 'do', needsResult: 1 }, 'global'))
  expect(seen).toMatchObject([{ body: { userID: 'global', result: 'New washer', ticket: 'abc' } }])
})

// A 409 with `INVALID_ACTION` means that the action no longer fits the item and is told in an
// alert. An answer without success goes to the error handler instead.
it.each([
  ['invalid', () => Response.json({ errors: 'INVALID_ACTION' }, { status: 409 })],
  ['failed', () => ({ success: false })],
])(
  'tells the member once of an action that is %s, and enables the buttons again',
  async (status, respond) => {
    fakeServer(respond)
    const alert = vi.spyOn(dialogs, 'alert').mockResolvedValue()
    const errorMessage = vi.spyOn(errorHandler, 'errorMessage').mockReturnValue()

    expect(await statusAction(item, plainAction('accept'))).toEqual({ status })
    // `Number` turns the comparison into the expected count: for `invalid`, one alert and no error
    // message, for `failed` the reverse.
    expect(alert).toHaveBeenCalledTimes(Number(status === 'invalid'))
    expect(errorMessage).toHaveBeenCalledTimes(Number(status === 'failed'))
    expect(runningAction(item)).toBeUndefined()
  },
)

it('does not speak of somebody else where the answer to the same action was lost before', async () => {
  const alert = vi.spyOn(dialogs, 'alert').mockResolvedValue()
  const action = plainAction('pause')
  // The request may have reached the server although its answer was lost. The refusal that follows
  // can therefore stem from the member's own first attempt, and no alert is shown.
  fakeServer(() => Promise.reject(new TypeError('Failed to fetch')))
  await expect(statusAction(item, action)).rejects.toBeInstanceOf(LostAnswer)
  fakeServer(() => Response.json({ errors: 'INVALID_ACTION' }, { status: 409 }))
  expect(await statusAction(item, action)).toEqual({ status: 'invalid' })
  expect(alert).not.toHaveBeenCalled()
  // The lost answer excuses one refusal only; the next one is announced as usual.
  await statusAction(item, action)
  expect(alert).toHaveBeenCalledOnce()
})
