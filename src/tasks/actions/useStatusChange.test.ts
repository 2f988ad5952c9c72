/*
 * Drives the function that useStatusChange returns against a fake server, and checks what is
 * posted, in which order, and what the member is told when it fails. A call first asks its
 * questions and sends pending checklist answers, then posts the action, and after a failure reads
 * the item again to find out what became of it. setUp gives a host with spies of its own, while
 * the running action, the bus and the error handler are shared between hosts. That sharing is why
 * spies are reset and listeners taken off between runs.
 */
import { flushPromises } from '@vue/test-utils'
import { effectScope } from 'vue'
import { expect, it, onTestFinished, vi } from 'vitest'
import { errorHandler, failureText } from '@/core/errors/errorHandler'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { fakeServer } from '@/core/http/fakeServer'
import { user } from '@/core/session/user'
import { rootBus } from '@/lib/rootBus'
import { makeApi, ME, questOf } from '../checklist/testing'
import type { StateChange } from '../item/taskRecord'
import { toAction, toTask } from '../item/toTask'
import type { WireTask } from '../item/wireTask'
import { taskResultModal } from '../result/taskResultModal'
import { plainAction, runningAction } from './statusAction'
import { useStatusChange } from './useStatusChange'

// The dialog is loaded by a dynamic import, and this mock takes its place there too, so a test
// that needs a result has to supply the mock's implementation itself.
vi.mock('../result/taskResultModal', () => ({ taskResultModal: vi.fn() }))

const item = toTask({ taskID: 5, dayID: 2 })
/**
 * IDs come as strings here, while the first test expects the numbers 5, 2 and 9 on the bus, so the
 * conversion of the answer is covered as well.
 */
const done = { success: true, event: { taskID: '5', dayID: '2', eventID: '9', stateString: 'done' } }

function setUp() {
  const changed = vi.fn()
  const readAnew = vi.fn()
  onTestFinished(rootBus.on('readAnew', readAnew))
  // The function is used outside a component, so the scope owns its effects and ends them with the
  // test. scope.run gives undefined once a scope has been stopped, hence the check below.
  const scope = effectScope()
  onTestFinished(() => scope.stop())
  // With undefined from hasOpenQuests the question about an incomplete checklist is passed over,
  // and without isPage every failure goes to the error handler.
  const run = scope.run(() => useStatusChange({ show: vi.fn(), hasOpenQuests: () => undefined, changed }))
  if (!run) throw new Error('The scope has ended')
  return { run, changed, readAnew }
}

it('posts an action once, however often and wherever it is tapped, and marks the item read', async () => {
  const running: unknown[] = []
  const seen = fakeServer(() => {
    // Noted while the request is under way, so one entry in the list stands for one request that
    // reached the server.
    running.push(runningAction(item))
    return done
  })
  const onRead = vi.fn()
  onTestFinished(rootBus.on('itemRead', onRead))
  const action = toAction({ action: 'do', additionalFields: [] }, 7)
  const [inList, inDetail] = [setUp(), setUp()]

  // None of the three calls waits for another. The second comes from the same host and the third
  // from a different one, so the lock has to belong to the item and not to the host; only the host
  // that was first hears of the change.
  await Promise.all([inList.run(item, action), inList.run(item, action), inDetail.run(item, action)])

  expect(running).toEqual(['do'])
  expect(inList.changed.mock.calls).toEqual([[expect.objectContaining({ stateString: 'done' }), action]])
  expect(inDetail.changed).not.toHaveBeenCalled()
  expect(seen).toMatchObject([
    { path: 'tasks2/doAction', body: { action: 'do', taskID: 5, dayID: 2, userID: 7, loadActions: false } },
  ])
  expect(onRead).toHaveBeenCalledWith({ itemType: 'tmEvent', itemID: { taskID: 5, dayID: 2, eventID: 9 } })
})

it('lets what was answered in the checklist go first, also after that was left', async () => {
  const arrived: string[] = []
  fakeServer(async ({ path }) => {
    // Holds the checklist answer back, so that an action which did not wait for it would arrive
    // first and turn the expected order round.
    if (path.endsWith('respond')) await flushPromises()
    arrived.push(path)
    return done
  })
  const api = makeApi([{}], { subject: { taskID: 5, dayID: 2 } })
  // Not awaited: the answer is still on its way when the checklist is hidden and the action
  // starts.
  void api.respond({ state: 'done' }, questOf(api, 1))
  api.hide()
  await setUp().run(item, plainAction('do'))
  expect(arrived).toEqual(['tm2/checklists/respond', 'tasks2/doAction'])
})

it('stays undone when an answer that goes first is refused, and says why', async () => {
  const seen = fakeServer(() =>
    Response.json({ errors: [{ key: 'otherResponseInMeantime' }] }, { status: 403 }),
  )
  const errorMessage = vi.spyOn(errorHandler, 'errorMessage').mockReturnValue()
  const api = makeApi([{}], { subject: { taskID: 5, dayID: 2 } })
  void api.respond({ state: 'done' }, questOf(api, 1))
  // The refused answer makes the asking step fail, so the run ends with false before anything is
  // posted for the action itself.
  expect(await setUp().run(item, plainAction('do'))).toBe(false)
  expect(seen.map(({ path }) => path)).not.toContain('tasks2/doAction')
  const reason = 'There was another response in the meantime. Please check before overwriting!'
  expect(errorMessage.mock.calls).toMatchObject([[{ message: reason }, {}]])
})

it('reminds everybody through an endpoint of its own', async () => {
  const seen = fakeServer(() => done)
  await setUp().run(item, plainAction('remindAll'))
  expect(seen[0]?.path).toBe('tasks2/remindAll')
})

it('asks for a result first, and leaves the buttons enabled meanwhile', async () => {
  const seen = fakeServer(() => done)
  vi.mocked(taskResultModal).mockImplementation(() => {
    // The dialog opens during the asking step, before the action counts as running, so the buttons
    // stay usable and nothing has been posted yet.
    expect(runningAction(item)).toBeUndefined()
    expect(seen).toEqual([])
    // The mock only returns the values and does not use the write it is handed, so the post comes
    // from the ordinary send step, with the text as "result".
    return Promise.resolve({ text: 'New washer', ticket: 'abc' })
  })
  await setUp().run(item, toAction({ action: 'do', needsResult: 1 }, 'global'))
  expect(seen).toMatchObject([{ body: { userID: 'global', result: 'New washer', ticket: 'abc' } }])
})

const tooLate = { text: 'This action failed. Maybe someone already did it.' }

// The columns are the case, the server's answer, the options the message must carry, and how often
// a new reading is called for. The first and third rows share status 500 and differ only in the
// body; an empty object accepts whatever options are passed.
it.each([
  ['INVALID_ACTION', () => Response.json({ errors: 'INVALID_ACTION' }, { status: 500 }), tooLate, 1],
  ['a refusal', () => ({ success: false }), tooLate, 1],
  ['a fault of the server', () => Response.json({}, { status: 500 }), {}, 1],
  ['a lost answer', () => Promise.reject(new TypeError('Failed to fetch')), {}, 1],
])('after %s the member is told once, and sees how the item is now', async (_, respond, told, reads) => {
  fakeServer(respond)
  const errorMessage = vi.spyOn(errorHandler, 'errorMessage').mockReturnValue()
  const { run, changed, readAnew } = setUp()

  expect(await run(item, plainAction('process'))).toBe(false)
  expect(errorMessage.mock.calls).toEqual([[expect.anything(), expect.objectContaining(told)]])
  expect(readAnew).toHaveBeenCalledTimes(reads)
  expect(changed).not.toHaveBeenCalled()
  expect(runningAction(item)).toBeUndefined()
})

it('does not go dead on a silent line: each tap is told what has become of it', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  // This answer never settles, so only a time limit can end the run. Were the first tap still
  // holding the item after 40 seconds, the second would be swallowed and the count would stay at
  // 1.
  fakeServer(() => new Promise(() => undefined))
  const errorMessage = vi.spyOn(errorHandler, 'errorMessage').mockReset()
  const { run } = setUp()
  for (const tap of [1, 2]) {
    void run(item, plainAction('process'))
    await vi.advanceTimersByTimeAsync(40_000)
    expect(errorMessage).toHaveBeenCalledTimes(tap)
  }
})

/**
 * All entries carry the same createTime, so only their place in the list shows which came later.
 */
const change = (createrID: number, stateString: string) => ({
  userID: ME,
  createrID,
  stateString,
  createTime: 1,
  result: '',
})

const accepted = [change(ME, 'inProgress')]
const sentBack = [change(ME, 'done'), change(8, 'inProgress')]
const inState = (stateString: string) => ({ stateString, recipients: [{ recipientID: ME, stateString }] })

// Each row holds the item as it reads after the failure, the text that is told, and the history
// known at the tap. No text means that the action counts as carried out. With sentBack read now,
// an empty earlier history shows the member's "done" to be new, so it succeeded; the same history
// before shows nothing new, and an unknown one proves nothing, so both are told as failures.
it.each<[string, WireTask, string | undefined, StateChange[]?]>([
  ['the own answers have carried out', { ...inState('done'), history: [change(ME, 'done')] }, undefined],
  [
    'a colleague has carried out',
    { ...inState('done'), history: [change(ME, 'inProgress'), change(8, 'done')] },
    tooLate.text,
  ],
  [
    'a colleague is to carry out now',
    {
      stateString: 'inProgress',
      recipients: [{ recipientID: 8, stateString: 'inProgress' }],
      history: accepted,
    },
    tooLate.text,
  ],
  ['has no time left', { ...inState('expired'), history: accepted }, tooLate.text],
  ['a colleague has sent back since', { ...inState('inProgress'), history: sentBack }, undefined, []],
  ['was sent back before that', { ...inState('inProgress'), history: sentBack }, tooLate.text, sentBack],
  ['was sent back at some time', { ...inState('inProgress'), history: sentBack }, tooLate.text],
])(
  'tells what has become of an action that %s, whether it was refused or its answer lost',
  async (_, now, told, history) => {
    vi.spyOn(user, 'get').mockReturnValue({ ...user.get(), ID: ME })
    // A refusal is final and gets the text of the row, while a lost answer gets the text of
    // LostAnswer. Where the item shows that the action went through, neither tells anything.
    const answers: [() => unknown, string | undefined][] = [
      [() => Response.json({ errors: 'INVALID_ACTION' }, { status: 409 }), told],
      // The server may still be at work on it.
      [
        () => Promise.reject(new TypeError('Failed to fetch')),
        told && failureText(new LostAnswer(undefined, 'action')),
      ],
    ]
    for (const [respond, text] of answers) {
      // Only the action itself fails; other requests, such as the reading that follows, get the
      // item of the row.
      fakeServer(({ path }) =>
        path.endsWith('doAction')
          ? respond()
          : { success: true, event: { taskID: 5, dayID: 2, actions: {}, ...now } },
      )
      const errorMessage = vi.spyOn(errorHandler, 'errorMessage').mockReset()
      const { run, changed } = setUp()
      expect(await run({ ...item, history }, toAction({ action: 'do' }, ME))).toBe(!told)
      // A text in the options goes before the one derived from the failure, so both kinds are
      // compared as one list.
      const texts = errorMessage.mock.calls.map(([failure, options]) => options?.text ?? failureText(failure))
      expect(texts).toEqual(text ? [text] : [])
      expect(changed).toHaveBeenCalledTimes(told ? 0 : 1)
    }
  },
)
