import { screen, visitorScreen } from './screen'

export default [
  screen('/notifications', () => import('@/home/notifications/NotificationsScreen.vue'), {
    keepOnQuery: true,
  }),
  screen('/memorized', () => import('@/home/watchList/MemorizedScreen.vue')),
  // The server may refuse the login of an outdated app.
  visitorScreen('/newVersion', () => import('@/shell/update/NewVersionScreen.vue')),
]
