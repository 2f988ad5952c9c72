/*
 * Routes of the settings, of the member directory and of a member's page. The last two keep their
 * screen when only the query changes, and the member's page gets the moments feed as a prop.
 */
import { momentsFeed } from './momentsFeed'
import { screen } from './screen'

/**
 * The `:id` of a member's page is optional, so `/user/detail` opens it too.
 */
export default [
  screen('/settings', () => import('@/home/settings/SettingsOverviewScreen.vue')),
  screen('/settings/profileSettings', () => import('@/home/profile/ProfileSettingsScreen.vue')),
  screen('/settings/pushNotifications', () => import('@/home/settings/push/PushSettingsScreen.vue')),
  screen('/settings/emailSettings', () => import('@/home/settings/email/EmailSettingsScreen.vue')),
  screen('/user', () => import('@/home/members/directory/UsersScreen.vue'), { keepOnQuery: true }),
  screen('/user/detail/:id?', () => import('@/home/members/page/UserScreen.vue'), {
    keepOnQuery: true,
    props: { momentsFeed },
  }),
]
