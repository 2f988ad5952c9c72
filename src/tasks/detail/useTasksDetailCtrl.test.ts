/*
 * Drives the detail controller against a fake server that holds back its answers to `tasks2/`
 * requests until a test releases them, so the order of arrival is part of each test. `open` builds
 * the controller in an effect scope that ends with the test, and returns the means to answer by
 * request number, to load a first item and to list the reads. `key` and `alerts` are shared by the
 * tests and renewed before each one.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { effectScope } from 'vue'
import { fakeServer } from '@/core/http/fakeServer'
import { statedAbsence } from '@/core/http/meansNotFound'
import { rootBus } from '@/lib/rootBus'
import { toNotification } from '@/shell/notifications/notificationRecord'
import { plainAction } from '../actions/statusAction'
import { useTasksDetailCtrl, type TasksDetailCtrl } from './useTasksDetailCtrl'

let key = { taskID: 0, dayID: 0 }
const alerts: unknown[] = []

beforeEach(() => {
  // A pair of its own keeps each test clear of the answers that others have cached.
  key = { taskID: key.taskID + 1, dayID: 0 }
  // Emptied in place, since the stub below pushes to this same array.
  alerts.length = 0
  vi.stubGlobal('alert', (message: unknown) => alerts.push(message))
})
// Undoes the clock that the resume test moves. Otherwise its next case would add its pause to a
// time that is already shifted.
afterEach(() => vi.useRealTimers())

/**
 * Reads `key` when it is called, so the event matches the pair of the running test.
 */
const named = (title: string) => ({ success: true, event: { ...key, type: 'REPAIR', title, actions: [] } })
/**
 * Without `errors` the body is just `{}`, because JSON drops undefined members.
 */
const refusal = (status: number, errors?: string) => Response.json({ errors }, { status })

const hasFailed = ({ load }: TasksDetailCtrl) => load.failure.value !== undefined

/** Opens the detail on a server whose answers the test gives by hand, by the number of the request. */
function open() {
  // One resolver for each `tasks2/` request, in order of arrival. Actions count here too, while
  // `reads` counts only `tasks2/detail`, so the two numberings drift apart after an action.
  const waiting: ((answer: unknown) => void)[] = []
  const requests = fakeServer(({ path }) =>
    path.startsWith('tasks2/') ? new Promise((resolve) => waiting.push(resolve)) : {},
  )
  const close = vi.fn()
  const scope = effectScope()
  const ctrl = scope.run(() => useTasksDetailCtrl(key, { close }))
  onTestFinished(() => scope.stop())
  if (!ctrl) throw new Error('The scope has ended')

  async function answer(index: number, body: unknown): Promise<void> {
    // Polls until the request with that number has come. A test may therefore start the answer in
    // the same `Promise.all` as the call that sends the request.
    await vi.waitUntil(() => waiting[index]).then((resolve) => resolve(body))
  }
  async function load(): Promise<void> {
    await answer(0, named('First'))
    await vi.waitUntil(() => ctrl?.item)
  }
  return { ctrl, close, answer, load, reads: () => requests.filter(({ path }) => path === 'tasks2/detail') }
}

test('a read that was begun before an action does not undo it', async () => {
  const { ctrl, answer, load, reads } = open()
  await load()
  const reading = ctrl.reloadItem()
  // The read has to be request 1 before the action starts, so that the action becomes request 2.
  await vi.waitUntil(() => reads().length === 2)
  await Promise.all([ctrl.changeStatus({ ...plainAction('remind'), userID: 8 }), answer(2, named('After'))])
  // The older read is answered last. Its "Before" must not replace the "After" that the action
  // brought.
  await Promise.all([reading, answer(1, named('Before'))])
  expect(ctrl.item?.title).toBe('After')
  expect([...ctrl.reminded]).toEqual([8])
})

test('an item that was asked for without its day keeps the one that the server names', async () => {
  const { ctrl, answer, reads } = open()
  const { event, ...reply } = named('First')
  // The controller was opened with day 0, and the server names the day as text.
  await answer(0, { ...reply, event: { ...event, dayID: '20815' } })
  await vi.waitUntil(() => ctrl.item)
  const reading = ctrl.reloadItem()
  await answer(1, { ...reply, event: { ...event, dayID: '20815', title: 'Second' } })
  await reading
  expect([ctrl.item?.title, hasFailed(ctrl)]).toEqual(['Second', false])
  // The second read asks for the day from the first answer, now as a number.
  expect(reads()[1]?.body).toMatchObject({ taskID: key.taskID, dayID: 20815 })

  // An item that does not repeat may move to another day: 20822 instead of 20815 is still the same
  // task.
  const postponed = { ...event, dayID: '20822', title: 'Postponed' }
  await Promise.all([ctrl.reloadItem(), answer(2, { ...reply, event: postponed })])
  expect([ctrl.item?.title, hasFailed(ctrl)]).toEqual(['Postponed', false])

  // In a weekly series another day is another occurrence, so this answer fails and "Postponed"
  // stays on show.
  const another = { ...event, dayID: '20829', title: 'The week after', repeat: { type: 'weekly' } }
  await Promise.all([ctrl.reloadItem(), answer(3, { ...reply, event: another })])
  expect([ctrl.item?.title, hasFailed(ctrl)]).toEqual(['Postponed', true])
})

test('actions that an answer leaves out follow it', async () => {
  const { ctrl, answer } = open()
  const { event, ...reply } = named('First')
  // Undefined is not the same as the empty list in `named`: here the controller sends a second
  // request for the actions, which is answered next.
  await answer(0, { ...reply, event: { ...event, actions: undefined } })
  await vi.waitUntil(() => ctrl.item)
  await answer(1, { actions: { elements: { global: [{ action: 'process', text: 'Start' }] } } })
  await vi.waitUntil(() => ctrl.view?.globalActionButtons.length)
  expect(ctrl.view?.globalActionButtons).toMatchObject([{ action: 'process', text: 'Start' }])
})

test('whoever has been reminded with all others is not offered again, while the other actions stay', async () => {
  const { ctrl, answer, load } = open()
  await load()
  const recipients = [{ recipientID: 8 }, { recipientID: 9 }]
  const { event, ...reply } = named('After')
  await Promise.all([
    ctrl.changeStatus(plainAction('remindAll')),
    answer(1, { ...reply, event: { ...event, recipients, actions: undefined } }),
  ])
  // `remindAll` names nobody itself; the two IDs come from the recipients in its answer.
  expect([...ctrl.reminded]).toEqual([8, 9])
  // The answer had no `actions`, so a defined value shows that it did not wipe those loaded
  // before.
  expect(ctrl.item?.actions).toBeDefined()
})

test('an answer about another item counts as a failed load, and leaves the shown one in its place', async () => {
  const other = { success: true, event: { taskID: key.taskID + 1, dayID: 0, title: 'Other' } }
  const { ctrl, answer } = open()
  await answer(0, other)
  await vi.waitUntil(() => hasFailed(ctrl))
  expect([ctrl.item, ctrl.load.isLoading.value]).toEqual([undefined, false])

  // A matching answer clears the failure. The wrong one after it sets the failure again but keeps
  // "First".
  await Promise.all([ctrl.reloadItem(), answer(1, named('First'))])
  await Promise.all([ctrl.reloadItem(), answer(2, other)])
  expect([ctrl.item?.title, hasFailed(ctrl)]).toEqual(['First', true])
})

// Each failure is a function, so its response or rejected promise is made only when the test
// answers. The two rows with status 500 and a reason show that the reason, not the status, picks
// the text and decides whether the detail closes.
test.each([
  [() => refusal(403, 'no access'), 'You are not allowed to see this entry.', 1],
  [() => refusal(400, 'no access'), 'You are not allowed to see this entry.', 1],
  [() => refusal(500, 'NO_EVENT_FOUND'), 'This entry was not found. Maybe it has been moved or deleted.', 1],
  [() => refusal(500, 'SOMETHING_NEW'), 'An unkown error happened. Please send us feedback on this.', 0],
  [() => ({ success: false }), 'An unkown error happened. Please send us feedback on this.', 0],
  [
    () => Promise.reject(new TypeError('Failed to fetch')),
    'The entry could not be retrieved. Please check your internet connection.',
    0,
  ],
])('a failed load ends the wait and is told (%#)', async (failure, text, closings) => {
  const { ctrl, close, answer, reads } = open()
  // The request must be waiting before a rejected promise is made, because `answer` polls and the
  // rejection would go unhandled in the meantime.
  await vi.waitUntil(() => reads().length)
  await answer(0, failure())
  await vi.waitUntil(() => !ctrl.load.isLoading.value)
  expect(alerts).toEqual([text])
  expect(close).toHaveBeenCalledTimes(closings)
})

test('a notification reloads in the background, which leaves the item unread and alarms nobody', async () => {
  const { ctrl, close, answer, load, reads } = open()
  await load()
  const onRead = vi.fn()
  onTestFinished(rootBus.on('itemRead', onRead))
  const notifications = [toNotification({ hash: 'a', timestamp: 1, itemType: 'repairEvent', info: key })]
  rootBus.emit('notificationChange', { change: 'load', notifications, notificationCount: 1 })
  await answer(1, named('Changed'))
  await vi.waitUntil(() => ctrl.item?.title === 'Changed')
  expect(reads()[1]?.body).toMatchObject({ background: true })

  for (const [index, [status, reason]] of ([[500], [500, 'NO_EVENT_FOUND']] as const).entries()) {
    const changed = notifications.map((entry) => ({ ...entry, timestamp: index + 2 }))
    rootBus.emit('notificationChange', { change: 'load', notifications: changed, notificationCount: 1 })
    await answer(index + 2, refusal(status, reason))
    // In the second round the failure of the first may still stand, so the kind of absence tells
    // them apart: undefined for the plain 500, "gone" for `NO_EVENT_FOUND`.
    await vi.waitUntil(() => hasFailed(ctrl) && statedAbsence(ctrl.load.failure.value) === (reason && 'gone'))
  }
  expect([onRead, close].map(({ mock }) => mock.calls)).toEqual([[], []])
  expect(alerts).toEqual([])
})

// Four minutes are too short for a reload and five minutes and a second are enough, while "forced"
// needs no pause.
test.each([
  [240_000, undefined, 0],
  [301_000, undefined, 1],
  [0, 'forced', 1],
] as const)('a resume after %i ms (%s) reloads %i times', async (pause, reason, count) => {
  const { load, reads } = open()
  await load()
  // Without fake timers this moves only the date, so the real `setTimeout` below still fires.
  vi.setSystemTime(Date.now() + pause)
  rootBus.emit('readAnew', reason)
  await new Promise((resolve) => setTimeout(resolve))
  expect(reads()).toHaveLength(1 + count)
})
