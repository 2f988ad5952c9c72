import type { LocationQueryRaw } from 'vue-router'
import type { UserRecord } from '@/core/members/records'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { appLock } from '@/lib/appLock'
import { lazy } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { toFlag, toNumber } from '@/lib/wire'
import { appOS, appVersion } from '@/platform/build'
import { isAndroidBrowser } from '@/platform/device'
import { memberAfter } from './memberAfter'
import type { FollowUp, SessionAnswer } from './sessionInfo'
import { userCore } from './userCore'

type VersionDemand = Pick<SessionAnswer, 'appVersions' | 'info'> | null | undefined

/** Whether the server demands a newer app than this one. */
export function checkIfOutDated(answer: VersionDemand): boolean {
  if (!answer?.appVersions || appOS === 'browserapp') return false
  return toNumber(isAndroidBrowser() ? answer.appVersions.android : answer.appVersions.ios) > appVersion
}

type HeldScreen = { path: string; query?: LocationQueryRaw }

let heldAt: HeldScreen | undefined

const guardHold = lazy(() =>
  router.beforeEach(({ path }) => {
    if (!heldAt || path === heldAt.path || userCore.isCleared()) return true
    // A link that opens before the screen is there has called off the way to it.
    return router.currentRoute.value.path === heldAt.path ? false : heldAt
  }),
)

/** Keeps the app at a screen that the server demands: no link, push, tag or step back leads away from it. */
function hold(screen: HeldScreen | undefined): void {
  guardHold()
  heldAt = screen
}

export const isHeldAt = (path: string): boolean => path === heldAt?.path

/** Where a login leads: to the update screen if the app is outdated, else to the start-up address. */
export async function openStartScreen(answer: VersionDemand): Promise<void> {
  const update = {
    path: '/newVersion',
    query: { forceUpdate: String(answer?.appVersions?.forceUpdate ?? '') },
  }
  // Once more: a task tool as starting page is known only now that the zubs are there.
  if (answer?.info !== 'acceptionRequired')
    appHistory.setUserDefinedStartPageWhenNoOtherStartupPageIsSet(userCore.get())
  const isOutdated = checkIfOutDated(answer)
  if (isOutdated && toFlag(answer?.appVersions?.forceUpdate)) hold(update)
  await router.replace(isOutdated ? update : appHistory.getStartupUrl())
}

/** Opens an address from outside. Before the login it becomes the start-up address, so that the login leads there. */
export function openAfterLogin(address: string): void {
  if (userCore.isLoggedIn()) appLock.afterwards(() => void router.push(address))
  else appHistory.setStartupUrl(address)
}

/** Opens the screen of a follow-up step in the middle of a login, and resolves with the member once they have completed it. */
export async function completeFollowUp(step: FollowUp, member: UserRecord): Promise<UserRecord> {
  const path = step === 'reconfirmPrivacy' ? '/reconfirmPrivacy' : '/importantSettings'
  hold({ path })
  void router.replace(path)
  await new Promise<void>((resolve) => rootBus.once('importantSettingsComplete', resolve))
  hold(undefined)
  return memberAfter(step, member)
}
