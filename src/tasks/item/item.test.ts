/*
 * Turns small wire objects into records with `toTask` and hands these to the functions that derive
 * what the screens show: progress, overdue days, repeat texts, recipient order and action buttons.
 * Each case spells out only the fields it depends on and leaves the rest to the defaults of
 * `toTask`. Most need no server; a fake one stands in where a function may send requests, and in
 * the last test it also records them.
 */
import { afterEach, describe, expect, it, vi } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { checklistProgress, isChecklistIncomplete } from './checklistProgress'
import { extendInfos } from './extendInfos'
import { loadExtraItemDetailByType } from './listingDetails'
import { actionButtonVisibility, offeredActions } from './offeredActions'
import { recipientStates } from './recipientStates'
import { repeat2Text } from './timeTexts'
import { toTask } from './toTask'
import type { WireTask } from './wireTask'

/**
 * Stamps count seconds. A text without a zone is read as local time, one ending in Z as UTC.
 */
const at = (text: string) => new Date(text).getTime() / 1000
const offer = (...names: string[]) => names.map((action) => ({ action }))

// The overdue cases set the clock to 10 March, which would otherwise stay in force for the tests
// after them.
afterEach(() => void vi.useRealTimers())

// "0" and "false" are truthy as strings, so a flag passed on unconverted would read as set. An
// action takes its `userID` from the key it is listed under: 7 becomes a number, "global" stays
// text.
it('settles the numbers and flags that arrive as text', () => {
  const item = toTask({
    taskID: '12',
    dayID: '0',
    deadline: null,
    isDraft: '0',
    options: { needsResult: '1' },
    actions: { elements: { 7: [{ action: 'do', needsResult: 'false' }], global: offer('discard') } },
  })
  expect(item).toMatchObject({
    taskID: 12,
    dayID: 0,
    deadline: 0,
    isDraft: false,
    options: { needsResult: true },
  })
  expect(item.actions?.elements).toMatchObject({
    7: [{ userID: 7, needsResult: false }],
    global: [{ userID: 'global' }],
  })
})

// `isPublic` has three values, so -1 must not collapse into true. An empty list in place of the
// recipient set still has to give a full set, since callers read `user` and `group` without
// checking.
it.each<[WireTask, object]>([
  [{ isPublic: true }, { isPublic: 1 }],
  [{ isPublic: 'false' }, { isPublic: 0 }],
  [{ isPublic: '-1' }, { isPublic: -1 }],
  [{ realRecipients: [] }, { realRecipients: { user: [], group: [], all: false } }],
  [{ realRecipients: { user: [], all: '1' } }, { realRecipients: { all: true } }],
  [
    { location: [{ ID: 3, name: 'Spa' }], category: { ID: 4 } },
    { location: '', category: '' },
  ],
])('reads %j in the sense that the server means', (wire, record) => {
  expect(toTask(wire)).toMatchObject(record)
})

// Less than a day late floors to 0 and is raised to 1. Less than a day left gives -0, which `toBe`
// tells apart from 0, so the `|| 0` in the calculation matters. Three and a half days left are
// rounded up to -3.
it.each([
  ['2026-03-09T15:00', 1],
  ['2026-03-10T18:00', 0],
  ['2026-03-13T12:00', -3],
])('counts an item due %s as %i days overdue on 10 March', (deadline, days) => {
  vi.setSystemTime('2026-03-10T09:00')
  fakeServer(() => ({}))
  expect(extendInfos(toTask({ deadline: at(deadline) })).daysOverdue).toBe(days)
})

// With "all", 10 quests for 2 recipients need 20 answers, so 5 are 25%. No recipients means 0
// needed, which must not end in a division by zero. With "one", the fraction counts `done` alone,
// but problems and skipped quests also complete the list: 1 + 2 + 1 reaches 4.
it.each<[string, WireTask['clMeta'], string, string, boolean]>([
  ['all', { questCount: 10, recipients: 2, done: 5 }, '25%', '25% done', true],
  ['all', { questCount: 4, recipients: 0 }, '0%', '0% done', false],
  ['one', { questCount: 10, recipients: 2, done: 3, problem: 1 }, '3/10', '3/10 done<br />1 problem', true],
  ['one', { questCount: 4, done: 1, problem: 2, skipped: 1 }, '1/4', '1/4 done<br />2 problems', false],
])('shows the checklist of finish type %s and %o as %s', (type, clMeta, clShort, clInfo, isIncomplete) => {
  const item = toTask({ clMeta, options: { finishType: type === 'all' ? 'all' : 'one' } })
  expect(checklistProgress(item)).toEqual({ clShort, clInfo })
  expect(isChecklistIncomplete(item)).toBe(isIncomplete)
})

// The monthly wording is derived from the deadline: 10 March 2026 is the second Tuesday of its
// month.
it.each<[WireTask['repeat'], string]>([
  [{ type: 'daily', rate: '1' }, 'daily'],
  [{ type: 'weekly', rate: 2, end: at('2026-05-01T00:00Z') }, 'every 2 weeks - ending 01.05.2026'],
  [{ type: 'monthCount', rate: 1 }, 'monthly, 2. Tuesday of the month'],
])('words the repetition %o', (repeat, text) => {
  expect(repeat2Text(toTask({ repeat, deadline: at('2026-03-10T12:00') }))).toBe(text)
})

describe('recipients', () => {
  const item = toTask({
    totalRecipients: 4,
    stateDistribution: { inProgress: 3, done: 1 },
    recipients: [
      { recipientID: 1, stateString: 'inactive', since: 90 },
      { recipientID: 2, stateString: 'inProgress', since: 10 },
      { recipientID: 3, stateString: 'done', since: 50 },
      { recipientID: 4, stateString: 'inProgress', since: 10 },
    ],
    history: [
      { userID: '3', createrID: '3', createTime: 50, result: 'Fixed' },
      { userID: '0', createrID: '9', createTime: 60, result: 'Thanks' },
    ],
  })

  // Member 4 leads their own list, but member 1 is inactive and stays last even in theirs. Done
  // comes before in progress, and 2 and 4, equal in state and `since`, keep their given order.
  it.each([
    [4, [4, 3, 2, 1]],
    [1, [3, 2, 4, 1]],
  ])('are ordered for member %i', (memberID, order) => {
    expect(recipientStates(item, memberID).recipients.map(({ recipientID }) => recipientID)).toEqual(order)
  })

  // The entry of user 0 belongs to no recipient, so "Thanks" is not taken as a result. Once all 4
  // share one state, there is no distribution left to show.
  it('take their results from the history', () => {
    expect(recipientStates(item, 4)).toMatchObject({
      mainRecipient: { recipientID: 3, result: 'Fixed' },
      stateDistribution: { inProgress: 3, done: 1 },
    })
    expect(recipientStates({ ...item, stateDistribution: { done: 4 } }, 4).stateDistribution).toBeUndefined()
  })
})

// For a single recipient the global "finish" would repeat their own, so only "remind" remains.
// With two, the reminders sit under each recipient's ID and are gathered into one button.
it('offers the only recipient no action twice, and one button for several reminders', () => {
  const alone = toTask({
    totalRecipients: 1,
    actions: { elements: { 7: offer('finish'), global: offer('finish', 'remind') } },
  })
  expect(actionButtonVisibility(alone, 7)).toMatchObject({
    globalActionButtons: offer('remind'),
    showRemindAllButton: false,
  })

  const shared = toTask({
    totalRecipients: 2,
    actions: { elements: { 1: offer('remind'), 2: offer('remind'), global: offer('discard') } },
  })
  expect(actionButtonVisibility(shared, 7).showRemindAllButton).toBe(true)
})

// If all have to finish, finishing for everyone differs from finishing one's own part, so it stays
// on offer and names the number of recipients. If one suffices, the own "finish" already does it.
it.each([
  ['all' as const, ['finish'], ['Finish (2\u00a0recipients)']],
  // The next tap on "Finish" would finish it for the others.
  ['all' as const, ['reopen'], ['Finish (2\u00a0recipients)']],
  // Their own part has been approved.
  ['all' as const, [], ['Finish (2\u00a0recipients)']],
  ['one' as const, ['finish'], []],
  ['one' as const, ['reopen'], ['Finish']],
])('if "%s" have to finish, offers a recipient who can %j it for all: %j', (finishType, actions, forAll) => {
  const own = actions.map((action) => ({ action, text: 'Own' }))
  const elements = { 7: own, global: [{ action: 'finish', text: 'Finish' }] }
  const item = toTask({ totalRecipients: 2, options: { finishType }, actions: { elements } })
  const offered = offeredActions(item, 7)
  expect(offered.own).toMatchObject(own)
  expect(offered.forAll.map(({ text }) => text)).toEqual(forAll)
})

// `rights` is present, so the same object comes back without a request; the single recorded body
// proves it.
it('asks only for the parts that a listing left out', async () => {
  const seen = fakeServer(() => ({ actions: { elements: { 3: offer('remind') } } }))
  const item = toTask({ taskID: 5, dayID: 2, rights: { edit: 1 }, recipients: [{ recipientID: 3 }] })

  expect(await loadExtraItemDetailByType(item, 'rights')).toBe(item)
  const loaded = await loadExtraItemDetailByType(item, 'recipientActions', item.recipients[0])
  expect(loaded.recipients[0]?.actions).toMatchObject([{ action: 'remind', userID: 3 }])
  expect(seen.map(({ body }) => body)).toEqual([
    { taskID: 5, dayID: 2, detailType: 'recipientActions', recipientID: 3 },
  ])
})
