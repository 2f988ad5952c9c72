import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { toTemplate } from '@/common/templates/templateRecord'
import { freshApp } from '@/core/session/testing/freshApp'
// Compiled here, so that it does not count against the first test's time.
import './useEventFormCtrl'

/** A Monday. */
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2027, 0, 4, 8) }))
afterEach(() => vi.useRealTimers())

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
const hidden = {
  taskID: 60,
  dayID: 0,
  zubID: 2,
  isTemplate: 1,
  title: 'Briefing',
  attachementPoolID: 9,
  realRecipients: { user: [7, 99], groups: [1] },
}

async function openForm(address: string, more: object = {}) {
  const app = await freshApp({
    'zub.json': { success: true, zubs: { 2: { ID: 2, name: 'Altstadt' }, 5: zub } },
    'calendar/calendarList.json': {
      calendar: { 3: { ID: 3, zubID: 5, isActive: 1, currentUserRights: { edit: 1 } } },
    },
    'roomLocation/get': { success: true, locations: {} },
    'tasks2/categories': { success: true, categories: {} },
    'templates/get.json': { success: true, template: { ...template, options: { ...options, ...more } } },
    'calendar2/detail': { success: true, event: hidden },
    'tasks/attachement/getTicket': { success: true, ticket: 't' },
  })
  await app.logIn()
  app.router.addRoute({ path: '/calendar/createApp/:zubID', component: {} })
  await app.router.push(address)
  const { useEventFormCtrl } = await import('./useEventFormCtrl')
  const screen = mount(defineComponent({ setup: () => ({ ctrl: useEventFormCtrl() }), render: () => null }))
  onTestFinished(() => screen.unmount())
  const { ctrl } = screen.vm
  await vi.waitUntil(() => !ctrl.frame.start.isLoading.value)
  return { ...app, ctrl }
}

const [tuesday, thursday] = [new Date(2027, 0, 5, 9), new Date(2027, 0, 7, 9)]
const onlyThat = { repeatType: 'weekly', prioritizeRepeatOptions: 1, dayOfWeek: [4] }

test.each<[string, string, object, Date, number[]]>([
  ['keeps the day that the member has come for', '?date=05.01.2027', {}, tuesday, [2]],
  ['adds the weekdays that it names', '?date=05.01.2027', onlyThat, tuesday, [2, 4]],
  ['gives the times where no day is asked for', '', {}, thursday, [4]],
])('the default template %s', async (_, query, more, start, days) => {
  const { ctrl } = await openForm(`/calendar/createApp/5${query}`, more)
  const { form } = ctrl
  expect(form).toMatchObject({ headline: 'Briefing', useRepeats: true, startTime: start.getTime() / 1000 })
  expect(form.repeatdays.flatMap((isOn, index) => (isOn ? index : []))).toEqual(days)
})

test('a template of another hotel invites whom this one knows, and leaves its files there', async () => {
  const { ctrl, requestsTo } = await openForm('/calendar/createApp/5?date=05.01.2027')
  await ctrl.frame.templates.switchTemplate({ ...toTemplate(template), transfer: { ID: 4 } })
  expect(ctrl.form.recipientList.map(({ ID }) => ID)).toEqual([1, 7])
  await ctrl.uploadApi.getTicket()
  const [request] = requestsTo('tasks/attachement/getTicket')
  expect(request?.body).toMatchObject({ transferID: 4 })
  expect(request?.body).not.toHaveProperty('poolId')
})
