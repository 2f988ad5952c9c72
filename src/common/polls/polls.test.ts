/*
 * Checks the rules of polls with no server behind them: ticking answers, dropping votes, finding
 * errors and building requests. Most form states start as wire data that passes through `toPoll`
 * and `toModalPoll`, so those conversions are exercised too. The last test drives `usePollView`
 * through a chain of steps on reactive props.
 */
import { expect, it, vi } from 'vitest'
import { shallowReactive } from 'vue'
import { user } from '@/core/session/user'
import {
  findErrors,
  resetVotes,
  toCreateRequest,
  toEditRequest,
  toModalPoll,
  type ModalPoll,
} from './form/modalPoll'
import { select, toPoll, type PollRecord } from './pollRecord'
import { usePollView } from './view/usePollView'

const answers = [
  { ID: '1', text: 'Tea' },
  { ID: '2', text: 'Coffee' },
  { ID: '3', text: 'Juice' },
]
/**
 * A stored poll as the form holds it. Its numbers and flags are strings, as they may come over the
 * wire, and it has neither deadline nor reminder.
 */
const editing = (choice: string, anonymous = '0') =>
  toModalPoll(
    toPoll({ ID: '5', title: 'Drinks', createrID: '1', createTime: '1', answers, choice, anonymous }),
  )

// Under a limit of 1 the tick moves to the tapped answer. A full limit of 2 ignores a third tap,
// while 0 sets no limit, and tapping a ticked answer always removes it.
it.each([
  [[1], 2, 1, [2]],
  [[1, 2], 3, 2, [1, 2]],
  [[1, 2], 3, 0, [1, 2, 3]],
  [[1, 2], 1, 2, [2]],
])('with %j ticked, a tap on %i under the limit %i leaves %j', (ticked, tapped, choice, expected) => {
  expect(select(ticked, tapped, choice)).toEqual(expected)
})

// Votes are dropped if somebody may have picked more than the new limit allows: going from 0 (any
// number) or 3 to 2 does so, going from 2 to 3 does not. Making a poll anonymous keeps them, and
// lifting the anonymity drops them.
it.each<[string, string, Partial<ModalPoll>, boolean]>([
  ['0', '0', { choice: 2 }, true],
  ['3', '0', { choice: 2 }, true],
  ['2', '0', { choice: 3 }, false],
  ['2', '0', { choiceOption: 1 }, true],
  ['1', '0', { choiceOption: 0, choice: 2 }, false],
  ['1', '0', { anonymous: true }, false],
  ['0', '1', { anonymous: false }, true],
])('limit %s, anonymous %s, changed to %j drops the votes: %s', (choice, anonymous, change, expected) => {
  expect(resetVotes({ ...editing(choice, anonymous), ...change })).toBe(expected)
})

// A deadline of 100 is long past, yet it passes for a stored poll and is an error only once `was`
// is gone. A reminder one second after its deadline counts as wrong under a name of its own.
it.each<[Partial<ModalPoll>, string[]]>([
  [{ title: ' ' }, ['title']],
  [{ answers: [{ text: 'Tea' }, { text: ' ' }] }, ['answers']],
  [{ recipientOption: 3 }, ['recipientList']],
  [{ deadline: 4e9, reminder: 4e9 + 1 }, ['reminderDeadline']],
  [{ reminder: 101 }, ['reminder']],
  [{ deadline: 100 }, []],
  [{ deadline: 100, was: undefined }, ['deadline']],
])('%j has the errors %j', (change, expected) => {
  const errors = Object.entries(findErrors({ ...editing('0'), ...change }))
  // Keeps the names of the errors that are set, in the order in which `findErrors` gives them.
  expect(errors.flatMap(([name, isWrong]) => (isWrong ? name : []))).toEqual(expected)
})

it('sends the empty answers of a new poll, and tells the kept from the new in an edit', () => {
  const typed = [{ text: 'Milk' }, { text: '' }]
  expect(toCreateRequest({ ...toModalPoll(), answers: typed })).toMatchObject({
    answers: ['Milk', ''],
    choice: 0,
    multipleChoice: null,
    recipientChoice: 4,
    reminder: 0,
  })
  // Answer 2 was blanked, so it is in neither list: `stillAnswers` holds the kept ones by ID,
  // `answers` the new ones that have a text.
  const request = toEditRequest({
    ...editing('2'),
    answers: [{ ID: 1, text: 'Green tea' }, { ID: 2, text: ' ' }, ...typed],
  })
  expect(request).toMatchObject({
    answers: ['Milk'],
    multipleChoice: 2,
    recipientChoice: -1,
    deleteReplies: false,
  })
  expect(request.stillAnswers).toEqual({ 1: 'Green tea' })
})

// The steps share one view, so each state builds on the one before. The limit of 1 cuts [2, 3] to
// [2], and two taps on 2 clear it and set it again. The new wording then unticks it, because the
// pick was read as "Coffee" and no longer matches "Decaf".
it('sends what is on show: the stored vote until it is changed, and no more than the poll now allows', () => {
  // The view asks for the current user, who must be the member 7 that the recipients and replies
  // name.
  vi.spyOn(user, 'get').mockReturnValue({ ...user.get(), ID: 7 })
  const poll = toPoll({ ID: 5, title: 'Drinks', createrID: 1, createTime: 1, answers })
  poll.recipients.all = [7]
  poll.replies = [2, 3].map((answerID) => ({ userID: 7, answerID, createTime: 1 }))
  const readPoll = vi.fn()
  const subject = { controllerBase: 'news/poll', subjectId: 3, subjectZubId: 5 } as const
  // Shallow is enough, since `change` replaces the whole record in both `poll` and `stored` and
  // never alters one in place.
  const props = shallowReactive({ poll, stored: poll, readPoll, ...subject })
  const view = usePollView(props, { voted: vi.fn(), edited: vi.fn(), deleted: vi.fn(), closed: vi.fn() })
  const change = (now: Partial<PollRecord>) => () => (props.poll = props.stored = { ...props.stored, ...now })
  const reworded = poll.answers.map((one) => (one.ID === 2 ? { ...one, text: 'Decaf' } : one))
  const steps = [
    view.changeVote,
    change({ choice: 1 }),
    () => view.select(2),
    () => view.select(2),
    change({ answers: reworded }),
    view.keepVote,
  ]
  // Read straight after each step: computed values are up to date on access, with no tick to wait
  // for.
  const states = steps.map((step) => {
    step()
    return [view.isVoting.value, view.ticked.value]
  })
  expect(states).toEqual([
    [true, [2, 3]],
    [true, [2]],
    [true, []],
    [true, [2]],
    // Nobody has read what stands there now.
    [true, []],
    [false, []],
  ])
})
