/*
 * Runs the controller of the appointment form inside an app with canned server answers and a clock
 * set to Monday, 4 January 2027, at eight. Each test opens an address through `openForm`, waits
 * until the form has loaded and then looks at its fields or at the requests that it sent. The
 * tests cover times proposed by templates, drafts, calendars with fewer subscribers, templates of
 * another hotel, and finding an appointment again after it was moved or its answer was lost.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent, nextTick } from 'vue'
import type { LeftForm } from '@/common/form/kept/leftForms'
import { toTemplate } from '@/common/templates/templateRecord'
import { freshApp } from '@/core/session/testing/freshApp'
import { repetitionDays } from '@/tasks/form/model/schedule'
// Compiled here, so that it does not count against the first test's time.
import './useEventFormCtrl'

/** A Monday. */
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 0, 4, 8) }))
// Only `Date` is faked, so timeouts and intervals run on in real time while the tests wait for the
// form.
afterEach(() => vi.useRealTimers())

/**
 * Its default template is number 2, the ID of `template` below, whose item 60 is in turn the task
 * of `hidden`. The three have to agree for the form to be filled.
 */
const zub = { ID: 5, name: 'Seeblick', products: ['calendarTemplates'], defaultCalendarTemplate: 2 }
/** On Thursday from nine to ten. */
const options = {
  timeUntilStart: 540,
  timeUntilEnd: 60,
  daysUntilStart: 3,
  hasRepeats: 1,
  repeatType: 'weekly',
}
const template = { ID: 2, itemType: 'calendar', itemID: 60, zubID: 5, options }
/**
 * The item that holds a template's content. It sits in hotel 2 while the forms open for hotel 5,
 * so tests that need it at home set `zubID` to 5. User 99 appears in none of the expected lists.
 */
const hidden = {
  taskID: 60,
  dayID: 0,
  zubID: 2,
  isTemplate: 1,
  title: 'Briefing',
  attachementPoolID: 9,
  realRecipients: { user: [7, 99], groups: [1] },
}

/**
 * Open to all, so nobody drops out of the invited. Tests about outsiders replace `subscriptions`.
 */
const house = {
  ID: 3,
  zubID: 5,
  isActive: 1,
  currentUserRights: { edit: 1 },
  subscriptions: { all: 1 },
}

/**
 * `more` is laid over the template's options, and `answers` over the standard answers by address.
 * `left` is a form that was left behind earlier.
 */
async function openForm(address: string, more: object = {}, answers: object = {}, left?: LeftForm) {
  const app = await freshApp({
    'zub.json': { success: true, zubs: { 2: { ID: 2, name: 'Altstadt' }, 5: zub } },
    'calendar/calendarList.json': {
      calendar: { 3: house },
    },
    'roomLocation/get': { success: true, locations: {} },
    'tasks2/categories': { success: true, categories: {} },
    'templates/get.json': { success: true, template: { ...template, options: { ...options, ...more } } },
    'calendar2/detail': { success: true, event: hidden },
    'tasks/attachement/getTicket': { success: true, ticket: 't' },
    ...answers,
  })
  await app.logIn()
  // The controller takes its IDs from the parameters in these paths; what they would show does not
  // matter here.
  for (const path of ['/calendar/createApp/:zubID', '/calendar/edit/:taskID/:dayID'])
    app.router.addRoute({ path, component: {} })
  const { leftForms } = await import('@/common/form/kept/leftForms')
  // Has to be in place before the controller is set up, as that is when the kept input is looked
  // for.
  if (left) leftForms.value = [left]
  // Comes before mounting, since the controller reads the address once, at its setup.
  await app.router.push(address)
  const { useEventFormCtrl } = await import('./useEventFormCtrl')
  // The controller needs a living component for its computed values and hooks, but nothing of it
  // has to be drawn.
  const screen = mount(defineComponent({ setup: () => ({ ctrl: useEventFormCtrl() }), render: () => null }))
  onTestFinished(() => screen.unmount())
  const { ctrl } = screen.vm
  // The template and its item arrive after the setup. Without waiting, the tests would see an
  // empty form.
  await vi.waitUntil(() => !ctrl.frame.start.isLoading.value)
  return { ...app, ctrl }
}

const [tuesday, thursday] = [new Date(2027, 0, 5, 9), new Date(2027, 0, 7, 9)]
/**
 * The template names Thursday itself, so that day stays even where the member has come for a
 * Tuesday.
 */
const onlyThat = { repeatType: 'weekly', prioritizeRepeatOptions: 1, dayOfWeek: [4] }

// The last column holds weekdays counted as in `Date.getDay`, so 2 is Tuesday and 4 Thursday.
test.each<[string, string, object, Date, number[]]>([
  ['keeps the day that the member has come for', '?date=05.01.2027', {}, tuesday, [2]],
  ['adds the weekdays that it names', '?date=05.01.2027', onlyThat, tuesday, [2, 4]],
  ['gives the times where no day is asked for', '', {}, thursday, [4]],
])('the default template %s', async (_, query, more, start, days) => {
  const { ctrl } = await openForm(`/calendar/createApp/5${query}`, more)
  const { form } = ctrl
  expect(form).toMatchObject({ headline: 'Briefing', useRepeats: true, startTime: start.getTime() / 1000 })
  // Turns the flags into the places at which they are set: with flags on at 2 and 4 the list is
  // [2, 4].
  expect(repetitionDays(form).repeatdays.flatMap((isOn, index) => (isOn ? index : []))).toEqual(days)
})

test('an appointment that was left open is proposed anew once its time has passed, until the member has set one', async () => {
  const { ctrl } = await openForm('/calendar/createApp/5')
  const { rootBus } = await import('@/lib/rootBus')
  const { startDays } = await import('@/lib/dates/currentTime')
  startDays()
  // Sets the clock to ten on the given day, has the form read the time anew, and gives the day of
  // the start, the length in seconds and the day of a monthly repetition.
  const startOn = async (day: number) => {
    vi.setSystemTime(new Date(2027, 0, day, 10))
    rootBus.emit('readAnew')
    await nextTick()
    const { startTime, endTime } = ctrl.form
    return [new Date(startTime * 1000).getDate(), endTime - startTime, repetitionDays(ctrl.form).dayInMonth]
  }
  // On the 6th the proposed start, the 7th at nine, is still to come and stays.
  expect(await startOn(6)).toEqual([7, 3600, 7])
  // At ten on the 7th that start has passed, and three days on from there is the 10th. The length
  // of an hour is kept.
  expect(await startOn(7)).toEqual([10, 3600, 10])
  // Sets the end to the value that it already has. That alone counts as the member's choice, so on
  // the 11th the past start is left as it is.
  ctrl.setTimes({ endTime: ctrl.form.endTime })
  expect(await startOn(11)).toEqual([10, 3600, 10])
})

test.each([
  ['keeps to the day that was asked for', '?date=05.01.2027', false],
  ['is proposed its times anew where none was', '', true],
])('a draft %s', async (_, query, isProposed) => {
  // The draft's hidden item gets an ID of its own, 61, apart from the template's 60.
  const saved = { success: true, event: { ...hidden, taskID: 61 } }
  const { ctrl, requestsTo } = await openForm(
    `/calendar/createApp/5${query}`,
    {},
    {
      'calendar2/edit': saved,
      'templates/editTemplate_calendar': { success: true, template: { ...template, ID: 3 } },
    },
  )
  ctrl.form.headline = 'Tasting'
  await ctrl.frame.templates.saveDraft()
  const [request] = requestsTo('templates/editTemplate_calendar')
  // Searches the whole body as text, since the rule may lie at any depth. Fields that are
  // undefined vanish in JSON and count as absent.
  expect(JSON.stringify(request?.body).includes('"proposedBy"')).toBe(isProposed)
})

// Stored for 2 February 2027, the start is kept. Stored for 2 February 2026, it moves to the day
// in the address, 5 January 2027, still at 14:00.
test.each([
  ['when it was stored, if that day is to come', new Date(2027, 1, 2, 14), new Date(2027, 1, 2, 14)],
  ['at that hour, if the day has passed', new Date(2026, 1, 2, 14), new Date(2027, 0, 5, 14)],
])('an appointment from a chosen template that has no rule for it begins %s', async (_, stored, expected) => {
  const startTime = stored.getTime() / 1000
  const { ctrl } = await openForm(
    '/calendar/createApp/5?date=05.01.2027',
    {},
    {
      'calendar2/detail': { success: true, event: { ...hidden, startTime, endTime: startTime + 5400 } },
    },
  )
  // 840 minutes after midnight is 14:00. The options name no day and no length, so both must come
  // from elsewhere: the 5400 seconds are those of the stored item.
  await ctrl.frame.templates.switchTemplate(toTemplate({ ...template, options: { timeUntilStart: 840 } }))
  const start = expected.getTime() / 1000
  expect(ctrl.form).toMatchObject({ startTime: start, endTime: start + 5400 })
  expect(repetitionDays(ctrl.form).dayInMonth).toBe(expected.getDate())
})

// Calendar 4 has user 7 as its sole subscriber, so the team, group 1, has to go when the template
// brings that calendar.
test('a template with another calendar leaves out whom that is not for, and "Undo" invites nobody twice', async () => {
  const answers = {
    'calendar/calendarList.json': {
      calendar: { 3: house, 4: { ...house, ID: 4, subscriptions: { user: [7], groups: [] } } },
    },
    'calendar2/detail': { success: true, event: { ...hidden, zubID: 5 } },
  }
  const { ctrl } = await openForm('/calendar/createApp/5?calendarID=3', {}, answers)
  const tell = vi.spyOn((await import('@/ui/toast/toast')).toast, 'error')
  const { form } = ctrl
  const invited = () => [form.calendarID, ...form.recipientList.map(({ ID }) => ID)]
  // The team comes first in the list. It is noted now, because the switch takes it out.
  const [team] = form.recipientList
  await ctrl.frame.templates.switchTemplate(toTemplate({ ...template, options: { calendarID: 4 } }))
  expect(invited()).toEqual([4, 7])
  const [text, { action } = {}] = tell.mock.lastCall ?? []
  expect(text).toContain('Only subscribers of this calendar can be invited.')
  // The member invites the team again by hand before undoing. The undo must then bring back
  // calendar 3 without adding the team a second time.
  if (team) form.recipientList.push(team)
  action?.run()
  expect(invited()).toEqual([3, 7, 1])
})

// The template names no calendar, and 3 is the single one on offer, so the form takes it. Group 1
// is no subscriber there and drops out.
test('a template without a calendar leaves out whom the present one is not for', async () => {
  const { ctrl } = await openForm(
    '/calendar/createApp/5',
    {},
    {
      'calendar/calendarList.json': {
        calendar: { 3: { ...house, subscriptions: { user: [7], groups: [] } } },
      },
      'calendar2/detail': { success: true, event: { ...hidden, zubID: 5 } },
    },
  )
  expect(ctrl.form).toMatchObject({ calendarID: 3, recipientList: [{ ID: 7 }] })
})

test('a template of another hotel invites whom this one knows, and leaves its files there', async () => {
  const { ctrl, requestsTo } = await openForm('/calendar/createApp/5?date=05.01.2027')
  // `transfer` marks the template as one from another hotel.
  await ctrl.frame.templates.switchTemplate({ ...toTemplate(template), transfer: { ID: 4 } })
  expect(ctrl.form.recipientList.map(({ ID }) => ID)).toEqual([1, 7])
  await ctrl.uploadApi.getTicket()
  // The ticket has to name the transfer and not pool 9, which belongs to the item in the other
  // hotel.
  const [request] = requestsTo('tasks/attachement/getTicket')
  expect(request?.body).toMatchObject({ transferID: 4 })
  expect(request?.body).not.toHaveProperty('poolId')
})

// The address says day 5, where the server finds nothing. The form that was left remembers event
// 70, which now lies on day 6.
test('an edit that comes back finds its appointment of a series on the day to which a colleague has moved it', async () => {
  const startTime = tuesday.getTime() / 1000
  const briefing = { taskID: 40, zubID: 5, title: 'Briefing', startTime, repeat: { type: 'weekly' } }
  // The other occurrence of the series stands first, so taking the first one found would fail the
  // test.
  const events = [
    { ...briefing, dayID: 12, eventID: 71 },
    { ...briefing, dayID: 6, eventID: 70 },
  ]
  const { ctrl } = await openForm(
    '/calendar/edit/40/5?reopened=k',
    {},
    {
      'calendar2.json': { events },
      'calendar2/detail': ({ body }: { body: { dayID: number } }) => {
        const event = events.find(({ dayID }) => dayID === body.dayID)
        // The 404 for day 5 is what sets off the search among the other days.
        return event ? { success: true, event } : Response.json({ success: false }, { status: 404 })
      },
      ...Object.fromEntries(['lock', 'unlock'].map((step) => [`postWriteLock/${step}`, { success: true }])),
    },
    {
      ...{ kind: 'form', ID: 'k', run: 'r', title: '', words: '', address: '', before: null, eventID: 70 },
      state: {
        fields: { headline: 'Short briefing', orgRepeatType: 'weekly', startTime },
        names: ['headline', 'orgRepeatType', 'startTime'],
        before: { headline: '"Briefing"' },
      },
    },
  )
  expect(ctrl.form.headline).toBe('Short briefing')
  expect(ctrl.edited?.event.dayID).toBe(6)
})

test('an appointment that nobody else may read does not keep the member from finding their own after a lost answer', async () => {
  const startTime = tuesday.getTime() / 1000
  // Entries of the list carry no creator. That comes with the detail, which is why each one has to
  // be read.
  const event = { dayID: 5, zubID: 5, calendarID: 3, title: 'Briefing', startTime }
  const { ctrl } = await openForm(
    '/calendar/createApp/5',
    {},
    {
      'calendar2.json': { events: [40, 41].map((taskID) => ({ ...event, taskID })) },
      'calendar2/detail': ({ body }: { body?: { taskID: number } }) =>
        body?.taskID === 40
          ? { success: false }
          : { success: true, event: body ? { ...event, ...body, createrID: 7 } : hidden },
    },
  )
  const { newestEvents } = await import('./newestEvents')
  // Task 40 is refused and 41 is the member's own. One refusal must not make the whole search
  // fail.
  const found = await newestEvents.read({ ...ctrl.form, startTime, calendarID: 3 })
  expect(found?.map(({ ID }) => ID)).toEqual([41])
})
