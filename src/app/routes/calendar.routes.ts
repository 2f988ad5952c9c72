/*
 * Routes of the calendar, of a single event and of the event form.
 */
import { screen } from './screen'

/**
 * Creating and editing share this form without a prop to tell them apart; only the address
 * differs.
 */
const form = () => import('@/calendar/form/EventFormScreen.vue')

export default [
  screen('/calendar', () => import('@/calendar/month/CalendarScreen.vue'), {
    waits: ['userSettings'],
    keepOnQuery: true,
  }),
  screen('/calendar/detail/:taskID/:dayID', () => import('@/calendar/detail/EventDetailScreen.vue'), {
    waits: ['zubGlobals'],
  }),
  screen('/calendar/createApp/:zubID', form, { waits: ['zubGlobals'] }),
  screen('/calendar/edit/:taskID/:dayID/:editMode?', form, { waits: ['zubGlobals'] }),
]
