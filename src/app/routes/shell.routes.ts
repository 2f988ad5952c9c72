import { screen } from './screen'

export default [
  screen('/notifications', () => import('@/home/notifications/NotificationsScreen.vue'), {
    keepOnQuery: true,
  }),
  screen('/memorized', () => import('@/home/watchList/MemorizedScreen.vue')),
  screen('/newVersion', () => import('@/shell/update/NewVersionScreen.vue'), { bare: true }),
]
