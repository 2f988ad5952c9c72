import type { RouteRecordRaw } from 'vue-router'
import { isHeldAt } from '@/core/session/entryRoutes'
import { user } from '@/core/session/user'
import { visitorScreen } from './screen'

const passwordLogin = () => import('@/login/password/LoginScreen.vue')

/** A member who is logged in has nothing to do on a login form. */
const loginForm = (...[path, component, options]: Parameters<typeof visitorScreen>): RouteRecordRaw => ({
  ...visitorScreen(path, component, { ...options, loginForm: true }),
  beforeEnter: () => !user.isLoggedIn() || '/home',
})

/** Most starts find a session, and do without this form's code. */
const passwordForm = { waits: ['autoLogin'] } as const

/** A screen in the middle of a login, which alone leads there: it shows and changes what is the member's. */
const followUpStep = (...args: Parameters<typeof visitorScreen>): RouteRecordRaw =>
  Object.assign(visitorScreen(...args), { beforeEnter: () => isHeldAt(args[0]) || '/' })

export default [
  loginForm('/', passwordLogin, passwordForm),
  loginForm('/login', passwordLogin, passwordForm),
  loginForm('/login/sso', () => import('@/login/sso/SsoLoginScreen.vue')),
  visitorScreen('/login/sso/info', () => import('@/login/sso/SsoInfoScreen.vue')),
  visitorScreen('/user/forgotPWD', () => import('@/login/forgotten/ForgotPasswordScreen.vue')),
  followUpStep('/importantSettings', () => import('@/login/firstSettings/ImportantSettingsScreen.vue')),
  followUpStep('/reconfirmPrivacy', () => import('@/login/privacy/ReconfirmPrivacyScreen.vue')),
]
