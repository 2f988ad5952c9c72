/*
 * Drives the task workflow from start to finish: start() stores a fresh task from the reception
 * for the technician and the attendant, perform moves it on, and the expectations compare what
 * actionsFor offers and what stateOf reports afterwards. The other cases check the time arithmetic
 * that tasks rest on: completion windows, the days of a series and the span of an all-day
 * appointment.
 */
import { expect, it } from 'vitest'
import { DAY, dayOfText, now } from '../clock'
import { USER, ZUB } from '../hotel/ids'
import { deadlinesOf } from './series'
import { stateOf } from './states'
import { addTask } from './store'
import { audience, DEFAULT_OPTIONS, spanOf, type NewTask } from './task'
import { actionsFor, perform } from './workflow'

const { reception, technician, attendant, dispatcher } = USER
const demo = { options: { members: 14, items: 0, password: '' } }

/**
 * The overrides are spread last, so a test can replace a default such as the options or the
 * deadline.
 */
function start(more: Partial<NewTask>) {
  const realRecipients = audience([technician, attendant])
  const task = addTask(demo, {
    zubID: ZUB.city,
    type: 'TASK',
    title: 'Test',
    createrID: reception,
    realRecipients,
    ...more,
  })
  // The list defaults to the member's own entry. actionsFor leaves empty lists out, hence the
  // fallback to [].
  const offered = (userID: number, list: number | 'global' = userID) =>
    actionsFor(demo, task, userID)[list]?.map(({ action }) => action) ?? []
  return { task, offered }
}

it('leads a shared item from dispatch through evaluation', () => {
  const options = { ...DEFAULT_OPTIONS, needsAcception: true, needsEvaluation: true }
  const { task, offered } = start({ options, dispatcher: audience([dispatcher]) })
  expect([offered(technician), offered(dispatcher, 'global')]).toEqual([
    [],
    ['dispatch', 'dispatchWithChanges'],
  ])

  perform(task, { action: 'dispatch', actorID: dispatcher })
  expect([offered(technician), offered(reception, technician)]).toEqual([['accept'], ['remind']])

  perform(task, { action: 'accept', actorID: technician, userID: technician })
  perform(task, { action: 'do', actorID: technician, userID: technician })
  // The technician acted for both recipients, so the attendant has nothing left to accept.
  expect([offered(attendant), offered(reception, 'global')]).toEqual([[], ['finish', 'regress', 'discard']])
})

it('is done for its creator only when each recipient has finished', () => {
  const { task } = start({ options: { ...DEFAULT_OPTIONS, finishType: 'all' } })
  perform(task, { action: 'do', actorID: technician, userID: technician })
  expect([stateOf(task, technician), stateOf(task, reception)]).toEqual(['done', 'inProgress'])
})

it('can be done only within its completion window', () => {
  const hour = { step: 1, type: 'hours' } as const
  // The window opens one hour before the deadline, which is still two hours away, so the task can
  // be started but not completed.
  expect(start({ deadline: now() + 7200, completeEarly: hour }).offered(technician)).toEqual(['process'])
  expect(stateOf(start({ deadline: now() - 7200, completeSubsequently: hour }).task)).toBe('expired')
})

it('lays a series out on the chosen days of every other week', () => {
  const repeat = {
    type: 'weekly' as const,
    rate: 2,
    end: Date.UTC(2099, 2, 20) / 1000,
    isAllDay: false,
    dayOfWeek: [1, 4],
  }
  // 2 March 2099 is a Monday. With a rate of 2 the week of the 9th is skipped, which leaves Monday
  // and Thursday of the first and third weeks.
  const days = deadlinesOf(new Date(2099, 2, 2, 9).getTime() / 1000, repeat).map((time) =>
    new Date(time * 1000).getDate(),
  )
  expect(days).toEqual([2, 5, 16, 19])
})

it.each([
  ['27.03.2027', 2, '28.03.2027'],
  ['27.03.2027', 3, '29.03.2027'],
  ['30.10.2027', 2, '31.10.2027'],
  ['30.10.2027', 3, '01.11.2027'],
])(
  'ends an appointment that lasts from %s for %i whole days with the %s, though the clocks change',
  (first, days, last) => {
    // Two whole days give a duration of one DAY, since the last day is not counted in it. The
    // expected end is the second before the following midnight, even where a day has 23 or 25
    // hours.
    const appointment = { calendarID: 1, duration: (days - 1) * DAY, isAllDay: true, hasParticipation: false }
    const deadline = dayOfText(first)
    expect(spanOf({ deadline, appointment })).toEqual([deadline, dayOfText(last, 1) - 1])
  },
)
