import { router } from '@/core/navigation/router'
import { lazy } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { onInit } from '@/platform/onInit'
import { autoLogin } from './autoLogin'
import { reportProgress } from './events'

declare module 'vue-router' {
  interface RouteMeta {
    /** A visitor who starts here is not sent to the login screen. */
    withoutLogin?: boolean
  }
}

export type LoginResult = { autoLogin: true } | { newLogin: true }

const loginScreens = [
  '/',
  '/login',
  '/login/sso',
  '/login/sso/info',
  '/user/forgotPWD',
  '/user/passwordReset',
]

function showLoginScreen(): void {
  // The router's current route would not do: the first navigation may still be waiting for this very login.
  const { path, query, meta } = router.resolve(router.options.history.location)
  if (loginScreens.includes(path) || meta.withoutLogin) return
  void router.replace({ path: '/', query: { error: query.error, username: query.username } })
}

/**
 * Resolves once a member is logged in, by whatever way; for a visitor it stays open. The first call starts the
 * automatic login.
 */
export const loginProcess = lazy(
  () =>
    new Promise<LoginResult>((resolve) => {
      // A turn later, so that an automatic login, which raises the same event, is first to say what it was.
      rootBus.once('loginComplete', () => setTimeout(() => resolve({ newLogin: true })))
      reportProgress({ set: 10 })
      onInit.ready(() => {
        void autoLogin
          .run()
          .then(({ loggedIn }) => (loggedIn ? resolve({ autoLogin: true }) : showLoginScreen()))
      })
    }),
)
