/*
 * Checks the appointment form from its proposed times to the request that saves it, including
 * moved starts, validation, stored series, templates and drafts. Each test starts with the clock
 * frozen on Monday, 2 March 2026, and mostly varies one valid form or one wire record. Expected
 * times are written as local texts, so they are compared as moments and not as bare numbers.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { TemplateOptions, TemplateRecord } from '@/common/templates/templateRecord'
import { zubs } from '@/core/zubs/zubs'
import { repetitionDays, weekdayFlags } from '@/tasks/form/model/schedule'
import { buildRequest } from '@/tasks/form/save/buildRequest'
import { toEvent, type WireEvent } from '../../event/eventRecord'
import { applyEvent, applyTemplate } from './applyEvent'
import { defaultTimes, newEventForm, withStart, withTheirTimes, type EventForm } from './eventForm'
import { validateEvent } from './validateEvent'

/**
 * A text without a zone is read in the local one; a trailing Z makes it UTC, as the ends of
 * repetitions need.
 */
const at = (text: string) => new Date(text).getTime() / 1000
const timeOf = (stamp = 0) => new Date(stamp * 1000).toTimeString().slice(0, 5)
const member = { ID: 7, name: 'Marek Novak', homezubID: 1, isActivated: 1 }

beforeEach(() => void vi.useFakeTimers({ now: new Date('2026-03-02T10:07:42') }))
afterEach(() => vi.useRealTimers())

const form = (changes: Partial<EventForm> = {}): EventForm => ({
  ...newEventForm(1, new Date()),
  headline: 'Tasting',
  calendarID: 3,
  ...changes,
})

// At 10:07 the next half hour is 10:30 and the one after it 11:00. At 10:30 sharp the current half
// hour no longer counts, which gives 11:30. Any other day starts at nine, whatever the time is
// now.
it.each([
  ['2026-03-02', '2026-03-02T10:07:42', '11:00', '12:00'],
  ['2026-03-02', '2026-03-02T10:30:00', '11:30', '12:30'],
  ['2026-03-03', '2026-03-02T10:07:42', '09:00', '10:00'],
])('proposes for %s at %s', (day, now, start, end) => {
  vi.setSystemTime(new Date(now))
  const { startTime, endTime } = defaultTimes(new Date(`${day}T12:00`))
  expect([timeOf(startTime), timeOf(endTime)]).toEqual([start, end])
})

// The start goes from Monday to Sunday, 8 March. Only the weekday of the start itself is replaced:
// Monday's flag gives way to Sunday's at index 0, while Wednesday's at index 3 stays.
it('keeps how long it lasts when its start moves, and moves the weekday along', () => {
  const monday = form({ repeatdays: weekdayFlags([1, 3]), firstWeekday: 1 })
  Object.assign(monday, withStart(monday, at('2026-03-08T10:00')))
  expect([monday.endTime, repetitionDays(monday).repeatdays]).toEqual([
    at('2026-03-08T11:00'),
    [true, false, false, true, false, false, false],
  ])
})

// The others began with 14:00 to 15:30 and now end at 13:00. An untouched end takes their 13:00, a
// chosen 18:00 stays. With a start at 19:00 that end would come too early, so the four hours from
// 14:00 to 18:00 are kept and give 23:00. A start of one's own turns all their changes away.
it.each([
  ['an end that was chosen', '14:00', '18:00', '2026-03-02T12:30', '12:30-18:00'],
  ['one that was not', '14:00', '15:30', '2026-03-02T12:30', '12:30-13:00'],
  ['an end on another day', '14:00', '18:00', '2026-03-04T12:30', '12:30-18:00'],
  ['an end that has become too early', '14:00', '18:00', '2026-03-02T19:00', '19:00-23:00'],
  ['a start that was chosen', '14:30', '18:00', '2026-03-02T12:30', '14:30-18:00'],
])('keeps %s when others have moved the start', (_, start, end, moved, expected) => {
  const before = { startTime: at('2026-03-02T14:00'), endTime: at('2026-03-02T15:30'), allDay: false }
  const mine = form({ startTime: at(`2026-03-02T${start}`), endTime: at(`2026-03-02T${end}`) })
  const now = { ...before, startTime: at(moved), endTime: at('2026-03-02T13:00') }
  Object.assign(mine, withTheirTimes(mine, before, now))
  expect([mine.startTime, mine.endTime].map(timeOf).join('-')).toBe(expected)
})

// Berlin loses an hour on 29 March 2026. The end has to move by three calendar days; three times
// 24 hours would land at 01:00 on the 30th.
it('moves the last day of an appointment over the change of the clocks', () => {
  vi.stubEnv('TZ', 'Europe/Berlin')
  const days = { allDay: true, startTime: at('2026-03-26T00:00'), endTime: at('2026-03-27T00:00') }
  expect(withStart(form(days), at('2026-03-29T00:00')).endTime).toBe(at('2026-03-30T00:00'))
})

const [start, dayAfter] = [at('2026-03-02T11:00'), at('2026-03-03T11:00')]
/**
 * The repetition ends on the day of the start. An end at the midnight that closes this day still
 * passes, one minute later does not.
 */
const onlyDay = { useRepeats: true, repeatEnd: at('2026-03-02T00:00') }
it.each<[string, Partial<EventForm>, string]>([
  ['a public one without recipients', {}, ''],
  ['equal times', { startTime: start, endTime: start }, 'endTime'],
  ['equal days of an all-day one', { allDay: true, startTime: start, endTime: start }, ''],
  ['a restricted one without recipients', { public: 0 }, 'recipientList'],
  ['one for everybody', { public: 2 }, ''],
  ['no choice of who may see it', { public: -1, recipientList: [member] }, 'public'],
  ['an end at the end of the repetition', { ...onlyDay, endTime: at('2026-03-03T00:00') }, ''],
  ['a later end', { ...onlyDay, endTime: at('2026-03-03T00:01') }, 'repeatEnd'],
  ['no title and no calendar', { headline: ' ', calendarID: 0 }, 'headline,calendarID'],
])('checks %s', (_, changes, faulty) => {
  // The keys are joined in order, so an empty text means that no field is at fault.
  expect(Object.keys(validateEvent(form(changes))).join()).toBe(faulty)
})

/**
 * Ends at midnight in UTC because applyEvent reads the end of a repetition as a UTC day.
 */
const weekly = { type: 'weekly', rate: '1', dayOfWeek: [1, 7], end: at('2026-06-30T00:00Z') } as const
/**
 * Numbers come partly as texts, and toEvent has to level them: the request below holds 5 for the
 * '5' here.
 */
const series: WireEvent = {
  taskID: '5',
  dayID: '20514',
  zubID: 1,
  calendarID: '3',
  title: 'Briefing',
  isPublic: 1,
  startTime: String(at('2026-03-02T08:30')),
  endTime: at('2026-03-02T09:00'),
  recipients: [],
  repeat: weekly,
}

it('saves one occurrence alone, and the repeats with their days', () => {
  const requestFor = (wire: WireEvent, mode: 'onlyMe' | 'future', changes: Partial<EventForm> = {}) =>
    buildRequest({ ...form(), ...applyEvent(toEvent(wire), mode), ...changes }, 'EVENT')

  // Editing one occurrence turns useRepeats off, so the weekly rule stays out of the request.
  expect(requestFor(series, 'onlyMe')).toMatchObject({
    editOptions: { taskID: 5, dayID: 20514, editMode: 'onlyMe' },
    timeOptions: { repeatType: 'noRepeat' },
  })
  // Sunday comes first because the flags begin with it, yet it is still sent as 7.
  expect(requestFor(series, 'future').timeOptions).toMatchObject({
    repeatType: 'weekly',
    dayOfWeek: [7, 1],
    repeatEndDate: `@${at('2026-06-30T00:00Z')}`,
  })
  const single = { ...series, repeat: [] as const }
  // An appointment without a repetition that is given one is saved as 'future', although it was
  // opened as 'onlyMe'.
  expect(requestFor(single, 'onlyMe', { useRepeats: true }).editOptions.editMode).toBe('future')
  expect(requestFor(single, 'onlyMe', { recipientList: [member] }).stateOptions.finishType).toBe('one')
})

it('names the weekdays of a series as the hotel sees them, whatever the zone of the phone', () => {
  vi.stubEnv('TZ', 'America/New_York')
  zubs.set({ 1: { ID: 1, name: '', timezone: 'Europe/Berlin', products: [], users: {}, groups: {} } })
  const weekdaysOf = (changes: Partial<EventForm>) => {
    const { timeOptions } = buildRequest({ ...form(), ...changes, useRepeats: true }, 'EVENT')
    return 'dayOfWeek' in timeOptions && timeOptions.dayOfWeek
  }

  // At 22:00 on Monday in New York it is already 03:00 on Tuesday in Berlin, hence weekday 2. An
  // all-day appointment is not shifted and stays on Monday.
  const late = newEventForm(1, new Date('2026-03-09T12:00'))
  Object.assign(late, withStart(late, at('2026-03-09T22:00')))
  expect(weekdaysOf(late)).toEqual([2])
  expect(weekdaysOf({ ...late, allDay: true })).toEqual([1])

  const tuesdays = { ...series, startTime: at('2026-03-09T22:00'), repeat: { ...weekly, dayOfWeek: [2] } }
  const stored = { ...form(), ...applyEvent(toEvent(tuesdays), 'future') }
  expect(weekdaysOf(stored)).toEqual([2])
  // Wednesday evening is Thursday at the hotel, so the stored Tuesday becomes 4.
  Object.assign(stored, withStart(stored, at('2026-03-11T22:00')))
  expect(weekdaysOf(stored)).toEqual([4])
  vi.unstubAllEnvs()
})

/**
 * applyTemplate looks only at the options, so a draft is made by isDraft in there; the one beside
 * them has no effect on it.
 */
const templateWith = (options: TemplateOptions): TemplateRecord => ({
  ID: 1,
  title: '',
  description: '',
  categoryID: 0,
  itemType: 'calendar',
  itemID: 5,
  zubID: 1,
  createTime: 0,
  isDraft: false,
  currentUserRights: { edit: true },
  options,
})

it('begins when the template says', () => {
  // 510 minutes after midnight is 08:30, two days on is 4 March, and 90 minutes later it is 10:00.
  // The half hour that the series itself lasts plays no part.
  const relative = { timeUntilStart: 510, daysUntilStart: 2, timeUntilEnd: 90 }
  expect(applyTemplate(toEvent(series), templateWith(relative))).toMatchObject({
    startTime: at('2026-03-04T08:30'),
    endTime: at('2026-03-04T10:00'),
  })
  // A Sunday, which appointments count as 7.
  const onSundays = { prioritizeRepeatOptions: 1, hasRepeats: 1, repeatType: 'weekly', dayOfWeek: [7] }
  // The weekday of the repetition wins over the two days: the start moves to Sunday, 8 March, and
  // keeps its 08:30.
  expect(applyTemplate(toEvent(series), templateWith({ ...relative, ...onSundays }))).toMatchObject({
    startTime: at('2026-03-08T08:30'),
    useRepeats: true,
  })
})

it('goes on with the times of a draft', () => {
  // The end is a text on purpose, as draftFields turns it into a number. Calendar 4 must win over
  // the 3 of the hidden item.
  const tmFields = {
    startTime: start,
    endTime: String(dayAfter),
    allDay: false,
    calendarID: 4,
    repeatRate: 2,
  }
  const changes = applyTemplate(toEvent(series), templateWith({ isDraft: true, tmFields }))
  expect(changes).toMatchObject({ startTime: start, endTime: dayAfter, calendarID: 4, repeatRate: 2 })
})
