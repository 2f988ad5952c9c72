/*
 * Adds the route of the feedback screen, which waits for the login.
 */
import { screen } from './screen'

export default [screen('/feedback', () => import('@/home/feedback/FeedbackScreen.vue'))]
