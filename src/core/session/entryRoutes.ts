import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { appLock } from '@/lib/appLock'
import { rootBus } from '@/lib/rootBus'
import { toNumber } from '@/lib/wire'
import { appOS, appVersion } from '@/platform/build'
import { isAndroidBrowser } from '@/platform/device'
import type { FollowUp, SessionAnswer } from './sessionInfo'
import { userCore } from './userCore'

type VersionDemand = Pick<SessionAnswer, 'appVersions' | 'info'> | null | undefined

/** Whether the server demands a newer app than this one. */
export function checkIfOutDated(answer: VersionDemand): boolean {
  if (!answer?.appVersions || appOS === 'browserapp') return false
  return toNumber(isAndroidBrowser() ? answer.appVersions.android : answer.appVersions.ios) > appVersion
}

/** Where a login leads: to the update screen if the app is outdated, else to the start-up address. */
export async function openStartScreen(answer: VersionDemand): Promise<void> {
  const update = {
    path: '/newVersion',
    query: { forceUpdate: String(answer?.appVersions?.forceUpdate ?? '') },
  }
  // Once more: a task tool as starting page is known only now that the zubs are there.
  if (answer?.info !== 'acceptionRequired')
    appHistory.setUserDefinedStartPageWhenNoOtherStartupPageIsSet(userCore.get())
  await router.replace(checkIfOutDated(answer) ? update : appHistory.getStartupUrl())
}

/** Opens an address from outside. Before the login it becomes the start-up address, so that the login leads there. */
export function openAfterLogin(address: string): void {
  if (userCore.isLoggedIn()) appLock.afterwards(() => void router.push(address))
  else appHistory.setStartupUrl(address)
}

export function followUpPath(step: FollowUp): string {
  return step === 'reconfirmPrivacy' ? '/reconfirmPrivacy' : '/importantSettings'
}

let followUp: Promise<{ hasNewPin: boolean }> | undefined

/**
 * Opens the screen of a follow-up step and resolves when the member has completed it. All that wait for a step in the
 * middle of a login share it.
 */
export function completeFollowUp(step: FollowUp): Promise<{ hasNewPin: boolean }> {
  followUp ??= new Promise<{ hasNewPin: boolean }>((resolve) => {
    let isOver = false
    // A step back would lead to a login form that waits for this very step.
    const removeGuard = router.beforeEach(
      ({ path }) => isOver || path === followUpPath(step) || userCore.isCleared(),
    )
    rootBus.once('importantSettingsComplete', (outcome = { hasNewPin: false }) => {
      isOver = true
      removeGuard()
      resolve(outcome)
    })
    void router.replace(followUpPath(step))
  }).finally(() => (followUp = undefined))
  return followUp
}

/** The login must not lead on, away from a step that the member is at. */
export async function followUpDone(): Promise<void> {
  await followUp
}
