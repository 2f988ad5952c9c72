/*
 * Calls answerQuest on small checklists and checks its outcome, "sent", "unchanged" or "refused",
 * along with the errors and answers the api then holds. The cases run from faulty entries over
 * rights, time limits and order to entries created from a negative answer. The outcome is returned
 * at once, while sending and linking go on afterwards, so only the last test waits for the server.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { quivoraIntent, type IntentRecord } from '@/shell/intents/quivoraIntent'
import { answerServer, makeApi, ME, questOf } from '../testing'
import type { WireQuest, WireResponse } from '../wire'
import { answerStep } from './linkedEntries'
import { answerQuest, type AnswerRequest } from './answerQuest'

let server: ReturnType<typeof answerServer>
beforeEach(() => {
  server = answerServer()
})

/**
 * The bounds are strings, as the meta carries them, and have to be parsed before they are
 * compared.
 */
const number: WireQuest = { response: 'number', meta: { numberMin: '0', numberMax: '10' } }
const done = { state: 'done' } as const
const tagged: WireQuest = { questType: 'checkpoint', meta: { nfcRequired: '1', nfcID: 'a' } }

test.each<[WireQuest, AnswerRequest, string]>([
  [{ response: 'required' }, done, 'RESPONSE_REQUIRED'],
  [{}, { state: 'skipped' }, 'NEED_REASON_FOR_SKIP'],
  [{}, { state: 'problem' }, 'PLEASE_ENTER_PROBLEM'],
  [{ ...number, questType: 'measurement' }, done, 'A Reading is required!'],
  [number, { ...done, response: '3 bar' }, 'A value is required!'],
  [number, { ...done, response: '10,5' }, 'The number is too big!'],
  [number, { ...done, response: '-1' }, 'The number is too small!'],
  [{ questType: 'checkpoint', meta: { nfcRequired: true } }, done, 'Please configure the NFC checkpoints.'],
])('%j answered %j says %s', (quest, request, error) => {
  const api = makeApi([quest])
  answerQuest(api, questOf(api, 1), request)
  // A faulty entry leaves its error on the quest and no answer behind.
  expect([questOf(api, 1).errors, api.getResponses()]).toEqual([[error], []])
})

// The rows give the quest, the former answer, the request and what is shown. "process" is not
// settled, so a toggle leads to "done" and not back to "unset"; a typed "0" counts as a value; and
// a status quest keeps its text when skipped but drops it when done.
test.each<[WireQuest, WireResponse, AnswerRequest, object]>([
  [{}, { state: 'problem', comment: 'Stuck' }, { state: 'toggle' }, { state: 'unset', comment: 'Stuck' }],
  [{}, { state: 'process' }, { state: 'toggle' }, done],
  [number, {}, { state: 'unset', response: '0' }, { ...done, response: '0' }],
  [number, {}, { ...done, response: '1,5' }, { response: '1.5' }],
  [{ questType: 'status' }, {}, { state: 'skipped', response: 'no' }, { state: 'skipped', response: 'no' }],
  [{ questType: 'status' }, {}, { ...done, response: 'yes' }, { ...done, response: '' }],
])('%j with %j answered %j shows %j at once', (quest, former, request, shown) => {
  const api = makeApi([quest], { responses: [{ questID: 1, ...former }] })
  expect(answerQuest(api, questOf(api, 1), request)).toBe('sent')
  expect(api.currentResp(questOf(api, 1))).toMatchObject(shown)
})

test('only a checkpoint is sent again unchanged, and only a creator changes what another member answered', () => {
  const responses = [1, 2].map((questID) => ({ questID, ...done, activeUserID: ME }))
  const api = makeApi([{}, tagged, {}], {
    responses: [...responses, { questID: 3, state: 'process', activeUserID: 8 }],
  })
  // All three are asked for "done". Quest 1 has that state already, quest 2 has it too but is a
  // checkpoint, and quest 3 was answered by member 8, so it stays refused until the member becomes
  // a creator.
  expect([1, 2, 3].map((ID) => answerQuest(api, questOf(api, ID), done))).toEqual([
    'unchanged',
    'sent',
    'refused',
  ])
  api.recipients = { [ME]: { roles: ['creater'] } }
  expect(answerQuest(api, questOf(api, 3), done)).toBe('sent')
})

test.each([
  [300, 'sent'],
  [301, 'refused'],
])('under the time limit a change after %i s is %s', (age, outcome) => {
  // The extra 900 ms show that only whole seconds count: an age of 300.9 seconds still passes, and
  // 301.9 does not.
  vi.spyOn(Date, 'now').mockReturnValue((1000 + age) * 1000 + 900)
  const api = makeApi([{}], {
    flags: ['haccpTimeLimit'],
    responses: [{ questID: 1, ...done, createTime: 1000 }],
  })
  expect(answerQuest(api, questOf(api, 1), { state: 'toggle' })).toBe(outcome)
})

test('a fixed order opens one quest after the other, passing over headlines', () => {
  const api = makeApi([{}, { questType: 'headline' }, {}, tagged], { fixedOrder: true })
  expect(answerQuest(api, questOf(api, 3), done)).toBe('refused')
  // "process" is enough to open what follows. The headline needs no answer, so quest 3 opens too,
  // while checkpoint 4 is found as the next one though it is not yet open.
  answerQuest(api, questOf(api, 1), { state: 'process' })
  expect(api.getPossibleQuests().quests.map(({ ID }) => ID)).toEqual([1, 2, 3])
  expect([api.getNextQuest()?.ID, api.getNextCheckpoint()?.ID]).toEqual([3, 4])
})

test('on a free walk the quests behind a tag are open only until the next scan', () => {
  const lobby: WireQuest = {
    ...tagged,
    meta: { nfcRequired: true, nfcID: 'b', location: [{ type: 'tag', name: 'Lobby' }] },
  }
  // The createTime equals the quest ID, so the checkpoints were scanned in the order 1, 3, 5.
  // Quest 2 lies behind a checkpoint without a tag and stays open, quest 4 was closed by the scan
  // of 5, and quest 6 follows the latest scan.
  const api = makeApi([{ questType: 'checkpoint' }, {}, lobby, {}, tagged, {}], {
    subject: { type: 'WALK' },
    responses: [1, 3, 5].map((questID) => ({ questID, ...done, createTime: questID })),
  })
  expect([2, 4, 6].map((ID) => answerQuest(api, questOf(api, ID), done))).toEqual(['sent', 'refused', 'sent'])
  expect(questOf(api, 4).errors).toEqual(['The following checkpoint must be scanned: Lobby'])
})

test('a negative answer opens the form of its entry and is linked to what is saved, or says that there is none', async () => {
  // The guest entry takes its location from the checkpoint before it, which is why the intent
  // carries locationID 5.
  const api = makeApi([
    { questType: 'checkpoint', meta: { location: [{ ID: 5, type: 'category', name: 'Bar' }] } },
    { questType: 'status', meta: { createEntry: 'guest', locationOption: 'checkpoint' } },
    { questType: 'status', meta: { createEntry: 'handover' } },
  ])
  let asked: IntentRecord | undefined
  // Stands in for the form: it takes the intent and reports a saved entry, whose string IDs end up
  // as the numbers 40 and 0 in the link. No "handover" intent is matched.
  const stop = quivoraIntent.addListener({
    match: ({ type }) => type === 'create_guest',
    handle(intent) {
      const { questAnswer } = (asked = intent).infos
      if (questAnswer) void answerStep({}).run(questAnswer, { event: { taskID: '40', dayID: '0' } }, false)
    },
  })
  for (const ID of [2, 3]) answerQuest(api, questOf(api, ID), { state: 'problem', response: 'no' })

  await vi.waitFor(() =>
    expect(server.stored.at(-1)?.meta).toEqual({ itemType: 'guest', itemID: 40, dayID: 0 }),
  )
  expect(asked?.infos).toMatchObject({ type: 'GUEST', locationID: 5, link: { taskID: 1, taskGroupID: null } })
  expect(questOf(api, 3).errors).toEqual(['This kind of entry cannot be created in the app.'])
  // The listener sits on the shared quivoraIntent and would go on answering after this test.
  stop()
})
