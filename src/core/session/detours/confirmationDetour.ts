import type { HttpAnswer, HttpFailure } from '@/core/http/request'
import { router } from '@/core/navigation/router'
import { appLock } from '@/lib/appLock'
import { completeFollowUp, followUpPath } from '../entryRoutes'
import type { FollowUp } from '../sessionInfo'
import { userCore } from '../userCore'
import { resend } from './resend'

const followUps: Partial<Record<string, FollowUp>> = {
  'importantSettings required': 'acceptionRequired',
  reconfirmPrivacy: 'reconfirmPrivacy',
}

/** Resolves when the member has completed the step, and rejects when it ends without that. */
type FollowUpOpener = (step: FollowUp) => Promise<unknown>

let openAbove: FollowUpOpener = completeFollowUp

/** The app shows the step above the current screen, which keeps its input and hears how its requests end. */
export function setFollowUpOpener(opener: FollowUpOpener): void {
  openAbove = opener
}

/** Shared by all parked requests. */
let detour: Promise<unknown> | undefined

function startDetour(step: FollowUp): Promise<unknown> {
  // In the middle of a login the step is a screen of its own, from which the login goes on.
  const isLoggingIn = !userCore.isLoggedIn() || router.currentRoute.value.path === followUpPath(step)
  return (isLoggingIn ? completeFollowUp : openAbove)(step)
}

/** Resolves when the member has completed the step. One that is under way already counts. */
export function askToConfirmStep(step: FollowUp): Promise<unknown> {
  detour ??= startDetour(step).finally(() => (detour = undefined))
  return detour
}

const stepDue = (failure: HttpFailure) =>
  failure.status === 401 ? followUps[failure.field('reason')] : undefined

/** The settings wait below the lock, so its own requests cannot wait for them: the member has to log in anew. */
const isOfLock = ({ config }: HttpFailure) =>
  appLock.isOn && /user\/(check(Pin|Pwd)|changePin)/.test(config.url)

/** Whether the lock's request was refused because the first settings are due. */
export const isLockBeforeSettings = (failure: HttpFailure): boolean =>
  stepDue(failure) === 'acceptionRequired' && isOfLock(failure)

/** Parks a request until the member has confirmed their settings or the privacy terms, then sends it again. */
export function confirmationDetour(failure: HttpFailure): Promise<HttpAnswer> | undefined {
  const step = stepDue(failure)
  if (!step || router.currentRoute.value.fullPath === '/importantSettings') return undefined
  if (isLockBeforeSettings(failure)) return undefined

  return askToConfirmStep(step).then(
    () => resend(failure),
    () => Promise.reject(failure),
  )
}
