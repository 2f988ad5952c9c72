/*
 * Tests what becomes of answers that the server does not take at once: they wait in storage, go
 * out again by themselves, are refused, or are merged with what a colleague has answered. Each
 * test sets a fault on a simulated server, gives answers, moves the fake clock and then compares
 * the server, the storage and what the checklist shows. Replacing the fault halfway is how a
 * connection comes back or a refusal begins.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { leftForms } from '@/common/form/kept/leftForms'
import { uploads } from '@/common/uploads/uploads'
import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { toast } from '@/ui/toast/toast'
import type { ChecklistResponseRecord } from '../records'
import { answerServer, makeApi, ME, offline, questOf, statesOf } from '../testing'

/**
 * As a fault that returns nothing, it lets the server take the answer.
 */
const working = () => undefined
/**
 * Not a final refusal: the answer stays pending and is tried again, unlike with the 403 below.
 */
const broken = () => Response.json({}, { status: 500 })
const refusing = () => Response.json({ errors: [{ key: 'expired' }] }, { status: 403 })

const CONFLICT = 'There was another response in the meantime. Please check before overwriting!'

beforeEach(() => vi.useFakeTimers())
afterEach(toast.hide)

/**
 * One step has to be long enough for the next automatic try of the queue.
 */
const nextTry = () => vi.advanceTimersByTimeAsync(16_000)
/**
 * The storage belongs to the member who is logged in at the time of the call, so a change of login
 * changes what this reads.
 */
const stored = () => localStorageCache(String(userCore.get().ID)).getItem('checklistAnswers')

/** Gives an answer that meets the fault, and leaves the screen before that if asked to. */
async function answerDuring(fault: () => unknown, { leaves = false } = {}) {
  const server = answerServer()
  // The fault waits for pending promises first, so that `hide` below has run by the time it
  // strikes.
  server.fault = () => flushPromises().then(fault)
  const api = makeApi([{}])
  const sending = api.respond(
    { state: 'done', userID: ME, activeUserID: ME, createTime: 100 },
    questOf(api, 1),
  )
  if (leaves) api.hide()
  // The clock has to move while the answer is under way, as nothing else advances fake timers.
  // `allSettled` keeps a rejected answer from failing the helper.
  await Promise.all([Promise.allSettled([sending]), vi.advanceTimersByTimeAsync(200)])
  return { server, api }
}

test.each([
  ['on show, after a lost answer', offline, false],
  ['left, after a lost answer', offline, true],
  ["left, after a server's failure", broken, true],
])(
  'an answer that was not taken waits on the phone and goes out by itself, once (%s)',
  async (_, fault, leaves) => {
    const { server, api } = await answerDuring(fault, { leaves })
    expect([statesOf(api), await stored()]).toMatchObject([['done'], [{ response: { questID: 1 } }]])

    // The first step meets the fault again, the second gets the answer through, and the third
    // would reveal a second sending: the server must still hold exactly one.
    await nextTry()
    server.fault = working
    await nextTry()
    await nextTry()
    expect([server.stored.length, await stored(), toast.current]).toEqual([1, [], undefined])
  },
)

test('whatever waits for an answer goes on where the server never says anything', async () => {
  const server = answerServer()
  server.fault = () => new Promise(() => undefined)
  const api = makeApi([{}])
  const sending = api.respond({ state: 'done', userID: ME, activeUserID: ME }, questOf(api, 1))
  // The expectation is attached before the clock moves, so the rejection finds a handler. The 31
  // seconds must outlast the time that a request may take without a reply.
  await Promise.all([expect(sending).rejects.toThrow(), vi.advanceTimersByTimeAsync(31_000)])
  server.fault = working
  await api.retrySending()
  expect([server.stored.length, await stored()]).toEqual([1, []])
})

test('photos go out with their answer, also when its checklist has been opened anew meanwhile', async () => {
  const server = answerServer()
  server.fault = offline
  const api = makeApi([{}])
  questOf(api, 1).uploadApi = uploads.getApi('checklist/attachement', {}, 'ticket')
  const sending = api.respond({ state: 'done', userID: ME, activeUserID: ME }, questOf(api, 1))
  await Promise.all([expect(sending).rejects.toThrow(), vi.advanceTimersByTimeAsync(200)])
  server.fault = working
  // This second checklist gets no upload interface from the test, so the ticket has to come from
  // the answer that is waiting.
  makeApi([{}])
  await nextTry()
  expect(server.stored).toMatchObject([{ ticket: 'ticket' }])
})

test('nothing goes out under another login', async () => {
  const { server } = await answerDuring(offline)
  // Kept for the way back: the answer must go out once its own member is logged in again.
  const { ID } = userCore.get()
  server.fault = working
  userCore.update({ ID: 2 })
  await nextTry()
  // The other member neither sends the waiting answer nor sees it: the same quest is unset for
  // them.
  expect([server.stored, statesOf(makeApi([{}]))]).toEqual([[], ['unset']])

  userCore.update({ ID })
  await makeApi([{}]).retrySending()
  expect(server.stored).toHaveLength(1)
})

test('a refusal after the screen was left is told, and explained once the checklist is on show again', async () => {
  await answerDuring(refusing, { leaves: true })
  expect(toast.current?.text).toBe('The answer could not be saved. Please try again.')

  const reopened = makeApi([{}])
  // The explanation arrives only after the answer has been tried again for the reopened checklist,
  // so the test waits for it.
  await vi.waitUntil(() => questOf(reopened, 1).errors.length)
  expect([questOf(reopened, 1).errors, statesOf(reopened)]).toEqual([['Task has expired '], ['unset']])
})

test.each([
  ['gone before they are refused', 'end'],
  ['on show until the first is refused', 'refused'],
  ['left', 'hide'],
] as const)('the ticks in a room that was passed on are named to the member (%s)', async (_, way) => {
  // This list is shared by the whole module, so entries from an earlier case would spoil the
  // comparison.
  leftForms.value = []
  const server = answerServer()
  server.fault = offline
  const api = makeApi([{ quest: 'Air the room' }, { quest: 'Lamps work' }], { subject: { title: '204' } })
  const answer = (ID: number, given: Pick<ChecklistResponseRecord, 'state' | 'response'>) =>
    api.respond({ ...given, userID: ME, activeUserID: ME }, questOf(api, ID)).catch(() => undefined)
  await Promise.all([
    answer(1, { state: 'done' }),
    answer(2, { state: 'problem', response: 'not ok' }),
    vi.advanceTimersByTimeAsync(200),
  ])

  server.fault = () => Response.json({ errors: [{ key: 'userIsNotARecipient' }] }, { status: 403 })
  // `way` is the name of an event in one case and of a method in the others. With the event, the
  // checklist ends while the second answer is still pending, and yet both must end up in the same
  // entry.
  if (way === 'refused') api.$on(way, api.end)
  else api[way]()
  await nextTry()
  // Both answers are told together, one line for each quest. The given 'not ok' appears as its
  // label, and the state without a response as its key.
  const words = 'Air the room: checklist_state_done\nLamps work: Not OK'
  expect(leftForms.value).toMatchObject([{ title: '204', words, fate: 'gone' }])
  expect(await stored()).toEqual([])
})

// In the second case the quest followed number 6, which this client has never seen. The former ID
// alone does not lead from 1 to 11 there.
test.each([
  ['once', { ID: 11, formerQuestID: 1 }],
  ['twice', { ID: 11, formerQuestID: 6 }],
])(
  'an answer that was refused because the checklist had been saved anew %s goes to the quest of today',
  async (_, quest) => {
    const { server } = await answerDuring(refusing, { leaves: true })
    server.fault = working
    const reopened = makeApi([quest])
    await vi.waitUntil(() => server.stored.length)
    expect([server.stored[0]?.questID, statesOf(reopened)]).toEqual([11, ['done']])
  },
)

// The first two rows say the same as the member's answer, whoever gave it and whenever, and so
// leave no error. Only the differing comment in the third is a conflict.
test.each([
  ['an earlier try of it', {}, []],
  ['a colleague who has answered the same', { activeUserID: '8', createTime: 90 }, []],
  ['a colleague who has answered something else', { activeUserID: '8', comment: 'It sticks' }, [CONFLICT]],
])('an answer is refused only for what says something else: %s', async (_, existing, errors) => {
  const { server, api } = await answerDuring(offline)
  server.fault = ({ questID, activeUserID, createTime }) => {
    // The reply echoes the sender and time of the answer just sent, which makes it look like an
    // earlier try; the row's own fields come last and override that. The ID goes back as a string
    // although it was given as a number.
    const existingResponse = {
      questID,
      state: 'done',
      activeUserID: String(activeUserID),
      createTime,
      ...existing,
    }
    return Response.json(
      { errors: [{ key: 'otherResponseInMeantime', data: { questID, existingResponse } }] },
      { status: 403 },
    )
  }
  await nextTry()
  expect([statesOf(api), questOf(api, 1).errors, await stored()]).toEqual([['done'], errors, []])
})

/** Refuses whoever does not know the latest answer, even if it is their own, and has a clock of its own. */
function strictServer() {
  // Tests change the returned `strict` object, not the server: its fault runs before the check,
  // and `existing` is the latest answer on record.
  const server = answerServer()
  const strict = {
    existing: undefined as ChecklistResponseRecord | undefined,
    fault: (): unknown => undefined,
    isAnswerLost: false,
  }
  server.fault = async (body) => {
    await strict.fault()
    const { existing } = strict
    // Written as a negated >= so that a missing time is refused too: it turns into NaN, and each
    // comparison with NaN is false.
    if (existing && !(Number(body.curQuestResponseTime) >= (existing.createTime ?? 0))) {
      const error = { key: 'otherResponseInMeantime', data: { questID: 1, existingResponse: existing } }
      return Response.json({ errors: [error] }, { status: 403 })
    }
    const { state, response, comment, activeUserID } = body as unknown as ChecklistResponseRecord
    // The server's own clock: the first answer gets 1010, the next 1020, whatever time the client
    // gave.
    const createTime = (existing?.createTime ?? 1000) + 10
    strict.existing = { questID: 1, state, response, comment, activeUserID, createTime }
    // The answer is already on record here, so the client sees a failure for something that was
    // saved.
    if (strict.isAnswerLost) offline()
    return { success: true, changes: { new: [strict.existing] } }
  }
  return strict
}

test.each(['without a pause', 'without a network', 'without hearing of it'])(
  'what a member has answered %s is not held against their next answer',
  async (when) => {
    const server = strictServer()
    const api = makeApi([{ response: 'optional' }])
    const quest = questOf(api, 1)
    if (when === 'without a network') server.fault = offline
    server.isAnswerLost = when === 'without hearing of it'
    const give = (response: string) =>
      api.respond({ state: 'done', response, userID: ME, activeUserID: ME, createTime: 100 }, quest)
    // All three are given before the first reply. Without faults they are recorded at 1010, 1020
    // and 1030, and each passes only if it carries the time of the one before.
    const sent = [give('One'), give('Two'), api.addNote(quest, 'In the cellar')]
    await Promise.all([Promise.allSettled(sent), vi.advanceTimersByTimeAsync(200)])
    Object.assign(server, { fault: working, isAnswerLost: false })
    await nextTry()
    // The member's own earlier note is replaced, not extended: 'In the cellar' must be gone
    // afterwards.
    await api.addNote(quest, 'In the attic')
    expect([server.existing, quest.errors]).toMatchObject([{ response: 'Two', comment: 'In the attic' }, []])
  },
)

test.each<[colleague: Partial<ChecklistResponseRecord>, together: Partial<ChecklistResponseRecord>]>([
  [{ response: '480' }, { response: '480', comment: 'In the cellar' }],
  [
    { state: 'problem', comment: 'It sticks' },
    { state: 'problem', comment: 'It sticks\nIn the cellar' },
  ],
])('a note joins what a colleague has answered without its member knowing: %j', async (theirs, together) => {
  const server = strictServer()
  const api = makeApi([{ response: 'number' }])
  // Set after the checklist was made, so the client knows nothing of it and its note is refused at
  // first. The note must then go out together with the colleague's state and response.
  server.existing = { questID: 1, state: 'done', activeUserID: 8, createTime: 1500, ...theirs }
  await api.addNote(questOf(api, 1), 'In the cellar')
  expect([server.existing, api.currentResp(questOf(api, 1))]).toMatchObject([together, together])
})

test('what follows a note keeps the note that a colleague has written meanwhile', async () => {
  const server = strictServer()
  const api = makeApi([{}], { responses: [{ questID: 1, state: 'done', createTime: 1000 }] })
  const quest = questOf(api, 1)
  server.fault = offline
  // The client's clock runs ahead of the server's. Its 2000 must not pass for knowledge of the
  // colleague's answer, which the server dates 1001.
  const own = { userID: ME, activeUserID: ME, createTime: 2000 }
  const sent = [
    api.addNote(quest, 'In the cellar'),
    api.respond({ ...own, state: 'unset', comment: 'In the cellar' }, quest),
  ]
  await Promise.all([Promise.allSettled(sent), vi.advanceTimersByTimeAsync(200)])
  // Newer by one than the 1000 that the client knows, which is enough for a refusal. The second
  // answer still carries the note without the colleague's words, and they must survive it as well.
  server.existing = { questID: 1, state: 'done', comment: 'It sticks', activeUserID: 8, createTime: 1001 }
  server.fault = working
  await nextTry()
  expect(server.existing).toMatchObject({ state: 'unset', comment: 'It sticks\nIn the cellar' })
})

test('a note does not get an answer past that of a colleague', async () => {
  const server = strictServer()
  const api = makeApi([{}])
  const quest = questOf(api, 1)
  server.fault = offline
  const sent = [
    api.respond({ state: 'done', userID: ME, activeUserID: ME, createTime: 2000 }, quest),
    api.addNote(quest, 'It was easy'),
  ]
  await Promise.all([Promise.allSettled(sent), vi.advanceTimersByTimeAsync(200)])
  // Here an actual answer waits ahead of the note, and it contradicts the colleague. The note must
  // not carry 'done' through in its place, so the record stays as it is, without the note.
  server.existing = { questID: 1, state: 'problem', comment: 'It sticks', activeUserID: 8, createTime: 1500 }
  server.fault = working
  await nextTry()
  expect(server.existing).toMatchObject({ state: 'problem', comment: 'It sticks' })
  expect([statesOf(api), quest.errors]).toEqual([['problem'], [CONFLICT]])
})
