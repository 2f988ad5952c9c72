/*
 * Adds the route of the drafts screen, which waits for the login.
 */
import { screen } from './screen'

export default [screen('/drafts', () => import('@/common/templates/drafts/DraftsScreen.vue'))]
