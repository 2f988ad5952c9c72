import type { RouteRecordRaw } from 'vue-router'
import { isHeldAt } from '@/core/session/entryRoutes'
import { user } from '@/core/session/user'
import { visitorScreen } from './screen'

const passwordLogin = () => import('@/login/password/LoginScreen.vue')

/** A member who is logged in has nothing to do on a login form, and most starts find one: they do without its code. */
const loginForm = (...[path, component]: Parameters<typeof visitorScreen>): RouteRecordRaw =>
  Object.assign(visitorScreen(path, component, { waits: ['autoLogin'] }), {
    beforeEnter: () => !user.isLoggedIn() || '/home',
  })

/** A screen in the middle of a login, which alone leads there: it shows and changes what is the member's. */
const followUpStep = (...args: Parameters<typeof visitorScreen>): RouteRecordRaw =>
  Object.assign(visitorScreen(...args), { beforeEnter: () => isHeldAt(args[0]) || '/' })

export default [
  loginForm('/', passwordLogin),
  loginForm('/login', passwordLogin),
  loginForm('/login/sso', () => import('@/login/sso/SsoLoginScreen.vue')),
  visitorScreen('/login/sso/info', () => import('@/login/sso/SsoInfoScreen.vue')),
  visitorScreen('/user/forgotPWD', () => import('@/login/forgotten/ForgotPasswordScreen.vue')),
  followUpStep('/importantSettings', () => import('@/login/firstSettings/ImportantSettingsScreen.vue')),
  followUpStep('/reconfirmPrivacy', () => import('@/login/privacy/ReconfirmPrivacyScreen.vue')),
]
