import type { RouteRecordRaw } from 'vue-router'
import { user } from '@/core/session/user'
import { visitorScreen } from './screen'

const passwordLogin = () => import('@/login/password/LoginScreen.vue')

/** A member who is logged in has nothing to do on a login form. */
const loginForm = (...args: Parameters<typeof visitorScreen>): RouteRecordRaw =>
  Object.assign(visitorScreen(...args), { beforeEnter: () => !user.isLoggedIn() || '/home' })

export default [
  loginForm('/', passwordLogin),
  loginForm('/login', passwordLogin),
  loginForm('/login/sso', () => import('@/login/sso/SsoLoginScreen.vue')),
  visitorScreen('/login/sso/info', () => import('@/login/sso/SsoInfoScreen.vue')),
  visitorScreen('/user/forgotPWD', () => import('@/login/forgotten/ForgotPasswordScreen.vue')),
  // These two stand in the middle of a login, so they cannot wait for it.
  visitorScreen('/importantSettings', () => import('@/login/firstSettings/ImportantSettingsScreen.vue')),
  visitorScreen('/reconfirmPrivacy', () => import('@/login/privacy/ReconfirmPrivacyScreen.vue')),
]
