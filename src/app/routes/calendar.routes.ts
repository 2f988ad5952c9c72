import { screen } from './screen'

export default [
  screen('/calendar', () => import('@/calendar/month/CalendarScreen.vue'), {
    waits: ['userSettings'],
    keepOnQuery: true,
  }),
  screen('/calendar/detail/:taskID/:dayID', () => import('@/calendar/detail/EventDetailScreen.vue'), {
    waits: ['zubGlobals'],
  }),
]
