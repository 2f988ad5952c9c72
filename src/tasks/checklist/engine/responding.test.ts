/*
 * Follows answers from a checklist interface to a fake server and back: shown at once, queued
 * while the network is down, sent again, taken back with a reason, or carried over to a newer
 * interface of the item. A test sets `server.fault` to decide what happens to a request, gives
 * answers, then compares what the server stored with what the interface shows. `withQueue` starts
 * from two answers that could not be sent. The queue belongs to the item, not to the interface,
 * which is why `show` can pass it on.
 */
import { expect, test, vi } from 'vitest'
import { leftForms } from '@/common/form/kept/leftForms'
import type { ResponseState } from '../records'
import { answerServer, makeApi, ME, offline, questOf, statesOf } from '../testing'
import type { ChecklistApi } from './ChecklistApi'

const three = () => makeApi([{}, {}, {}])
/**
 * A fault that yields nothing lets the answer be stored, and so does one that yields `false`.
 */
const online = () => undefined
const refusal = (status: number, errors?: object[]) => Response.json({ errors }, { status })

function give(api: ChecklistApi, ID: number, state: ResponseState = 'done') {
  // The time follows from the quest, so quest 1 is answered at 101. The promise is handed back
  // unhandled, as some callers expect it to reject.
  return api.respond({ state, userID: ME, activeUserID: ME, createTime: 100 + ID }, questOf(api, ID))
}

async function withQueue() {
  const server = answerServer()
  const api = three()
  server.fault = offline
  // Both calls reject while offline although their answers are kept, so `Promise.all` would end
  // the helper here.
  await Promise.allSettled([give(api, 1), give(api, 2)])
  server.fault = online
  return { server, api }
}

test('queued answers show, and go out once, in order and before new ones', async () => {
  const { server, api } = await withQueue()
  expect(statesOf(api)).toEqual(['done', 'done', 'unset'])
  const events: string[] = []
  for (const name of ['respond', 'responded', 'completeRespondRetrySuccess'] as const)
    api.$on(name, () => events.push(name))

  // The calls overlap on purpose: two retries and a new answer compete for the same queue, yet
  // three requests in all may be stored.
  await Promise.all([api.retrySending(), give(api, 3), api.retrySending()])

  // An answer gets a `responseTime` when it has to be queued. Quest 3 went straight out and has
  // none.
  expect(server.stored.map((body) => [body.questID, 'responseTime' in body])).toEqual([
    [1, true],
    [2, true],
    [3, false],
  ])
  // The first two events belong to quest 3, as queued answers raise neither. The last one waits
  // until nothing is pending for the item.
  expect(events).toEqual(['respond', 'responded', 'completeRespondRetrySuccess'])
  expect(api.getFailedRequests()).toEqual([])
})

test('a queued answer goes out with the time at which it could not be sent', async () => {
  // Faking `Date` alone leaves real timers running. 500,000 ms gives a `responseTime` of 500
  // seconds, which must not become 900 on the retry.
  vi.useFakeTimers({ toFake: ['Date'], now: 500_000 })
  const { server, api } = await withQueue()
  vi.setSystemTime(900_000)
  await api.retrySending()
  expect(server.stored).toMatchObject([{ createTime: 101, responseTime: 500 }, { responseTime: 500 }])
})

test('a queued answer that is refused is taken back with its reason, and the rest go on', async () => {
  const { server, api } = await withQueue()
  server.fault = ({ questID }) => questID === 1 && refusal(403, [{ key: 'expired' }])
  await give(api, 3)
  expect(statesOf(api)).toEqual(['unset', 'done', 'done'])
  expect(questOf(api, 1).errors).toEqual(['Task has expired '])
})

// With a queue ahead of it, a new answer is queued as well, even on a 500. Without one, the same
// status takes it back, as the next test shows.
test.each([offline, () => refusal(500), () => refusal(429)])(
  'a replay that fails keeps the queue, adds the new answer and rejects (%#)',
  async (fault) => {
    const { server, api } = await withQueue()
    server.fault = fault
    await expect(give(api, 3)).rejects.toThrow()
    await expect(api.retrySending()).rejects.toThrow()
    expect(api.getFailedRequests().map(({ response }) => response.questID)).toEqual([1, 2, 3])
  },
)

// No error list, an unknown key and an unsuccessful reply all end in the same general text.
test.each([
  () => refusal(500),
  () => refusal(403, [{ key: 'unheardOf' }]),
  () => ({ success: false, changes: [] }),
])('a new answer that fails at the server is never taken back without a word (%#)', async (fault) => {
  answerServer().fault = fault
  const api = three()
  await expect(give(api, 1)).rejects.toThrow()
  expect([statesOf(api)[0], api.getFailedRequests()]).toEqual(['unset', []])
  expect(questOf(api, 1).errors).toEqual(['The answer could not be saved. Please try again.'])
})

// When a reply names no changes, `accept` stores the answer that was sent. Otherwise it would
// vanish from the quest on leaving the queue.
test.each([{}, { changes: [] }, { changes: { new: [] } }])(
  'an answer stays when the server takes it and replies %j',
  async (reply) => {
    answerServer().fault = () => ({ success: true, ...reply })
    const api = three()
    await give(api, 1)
    expect(statesOf(api)[0]).toBe('done')
  },
)

test('the answer of a member who was faster replaces the own one, whose words can still be copied', async () => {
  const existingResponse = { state: 'problem', activeUserID: '8' }
  answerServer().fault = () => refusal(403, [{ key: 'otherResponseInMeantime', data: { existingResponse } }])
  const api = three()
  await expect(give(api, 1)).rejects.toThrow()
  expect(api.currentResp(questOf(api, 1))).toMatchObject({ state: 'problem', activeUserID: 8 })
  // The refused answer was a bare tick, so there are no words to offer. The note below has some.
  expect(leftForms.value).toEqual([])
  await expect(api.addNote(questOf(api, 1), 'The tool is missing')).rejects.toThrow()
  expect(leftForms.value).toMatchObject([{ kind: 'words', words: 'The tool is missing' }])
})

test('two answers to one quest do not overtake each other, while other quests do not wait', async () => {
  const server = answerServer()
  const api = three()
  let release = () => {}
  const held = new Promise<void>((resolve) => (release = resolve))
  server.fault = ({ questID, state }) => questID === 1 && state === 'done' && held
  const both = [give(api, 1), give(api, 1, 'unset')]
  // Quest 1 is still held here, so this would hang if quests waited for one another.
  await give(api, 2)
  release()
  await Promise.all(both)
  expect(server.stored.map(({ questID, state }) => [questID, state])).toEqual([
    [2, 'done'],
    [1, 'done'],
    [1, 'unset'],
  ])
})

test('the request tells which answers the device knew', async () => {
  const server = answerServer()
  const api = makeApi([{}, {}], { responses: [{ questID: '2', state: 'done', createTime: '70' }] })
  await api.respond(
    { state: 'done', createTime: 99, formerResponse: { state: 'process', createTime: 50 } },
    questOf(api, 1),
  )
  // The answer's own 99 counts for neither time: its former response gives 50, and quest 2 has the
  // latest known, 70.
  expect(server.stored[0]).toMatchObject({
    checklistID: 9,
    item: { taskID: 1, dayID: 0 },
    curQuestResponseTime: 50,
    latestResponseCreateTime: 70,
  })
  // Other phones hear of a note by its time, which is that of its answer all the same.
  await api.addNote(questOf(api, 2), 'It sticks')
  expect(server.stored[1]).toMatchObject({ createTime: 71, curQuestResponseTime: 70 })
})

test('a new interface of the same item goes on with the queue, also after the checklist was saved anew', async () => {
  const { server, api } = await withQueue()
  // Another task is another item, so nothing of the queue may show here.
  const other = makeApi([{}, {}], { subject: { taskID: 2 } })
  other.show(api)
  expect(statesOf(other)).toEqual(['unset', 'unset'])

  // The new IDs are matched through `formerQuestID`, and the queued answers are then sent as 11
  // and 12.
  const reread = makeApi([
    { ID: 11, formerQuestID: 1 },
    { ID: 12, formerQuestID: 2 },
  ])
  reread.show(api)
  await Promise.resolve()
  expect(statesOf(reread)).toEqual(['done', 'done'])
  await reread.retrySending()
  expect(server.stored.map(({ questID }) => questID)).toEqual([11, 12])
  expect(statesOf(reread)).toEqual(['done', 'done'])
})

// Each row holds the new quest's words, the states shown, what is stored and what is offered for
// copying. Changed words may ask for something else, so that answer is not passed on.
test.each([
  ['Lock the safe', ['done'], [{ questID: 11, state: 'done' }], []],
  ['Count the coins', ['unset'], [], [{ words: 'Lock the safe: checklist_state_done' }]],
])(
  'an answer that comes too late for its quest is given to the one that has replaced it, if that asks for the same: %s',
  async (quest, states, stored, left) => {
    // The list is shared between tests, and the note refused earlier would spoil the comparison.
    leftForms.value = []
    const server = answerServer()
    const api = makeApi([{ quest: 'Lock the safe' }])
    const reload = vi.fn()
    api.onOutdated(reload)
    server.fault = ({ questID }) => questID === 1 && refusal(403, [{ key: 'checklistNotFound' }])
    await expect(give(api, 1)).rejects.toThrow()
    expect(reload).toHaveBeenCalledOnce()

    const reread = makeApi([{ ID: 11, formerQuestID: 1, quest }])
    reread.show(api)
    expect(statesOf(reread)).toEqual(states)
    await reread.retrySending()
    expect(server.stored).toMatchObject(stored)
    expect(leftForms.value).toMatchObject(left)
  },
)

test('a read that was overtaken by an answer does not undo it', async () => {
  answerServer()
  const api = three()
  await give(api, 1)
  const underWay = give(api, 2)
  // Built without responses, like a read that began too early. Answer 1 was accepted moments ago
  // and answer 2 is still on its way, and both must survive.
  const reread = three()
  reread.show(api)
  await underWay
  expect(statesOf(reread)).toEqual(['done', 'done', 'unset'])
})

test.each([
  [0, 'unset'],
  [1, 'partial'],
  [3, 'done'],
])('a creator sees %i of 3 recipients done as "%s"', (count, state) => {
  const recipient = { roles: ['recipient'] } as const
  // The creator is in the list but is no recipient, so 3 answers make it "done" and 1 of 3
  // "partial".
  const api = makeApi([{}], {
    mode: 'each',
    recipients: { 1: recipient, 2: recipient, 3: recipient, [ME]: { roles: ['creater'] } },
    responses: [1, 2, 3].slice(0, count).map((userID) => ({ questID: 1, userID, state: 'done' })),
  })
  expect(statesOf(api)).toEqual([state])
})
