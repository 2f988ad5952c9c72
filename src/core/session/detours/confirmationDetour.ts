import type { HttpAnswer, HttpFailure } from '@/core/http/request'
import { router } from '@/core/navigation/router'
import { appLock } from '@/lib/appLock'
import { updateUser } from '../currentMember'
import { memberAfter } from '../memberAfter'
import type { FollowUp } from '../sessionInfo'
import { userCore } from '../userCore'
import { resend } from './resend'

const followUps: Partial<Record<string, FollowUp>> = {
  'importantSettings required': 'acceptionRequired',
  reconfirmPrivacy: 'reconfirmPrivacy',
}

/** Resolves when the member has completed the step, and rejects when it ends without that. */
type FollowUpOpener = (step: FollowUp) => Promise<unknown>

let openAbove: FollowUpOpener = () => Promise.reject(new Error('There is no step to open'))

/** The app shows the step above the current screen, which keeps its input and hears how its requests end. */
export function setFollowUpOpener(opener: FollowUpOpener): void {
  openAbove = opener
}

/** Shared by all parked requests. */
let detour: Promise<unknown> | undefined

/** Resolves when the member has completed the step. One that is under way already counts. */
export function askToConfirmStep(step: FollowUp): Promise<unknown> {
  detour ??= openAbove(step)
    .then(async () => updateUser(await memberAfter(step, userCore.get())))
    .finally(() => (detour = undefined))
  return detour
}

const stepDue = (failure: HttpFailure) =>
  failure.status === 401 ? followUps[failure.field('reason')] : undefined

/** Each step waits below the lock, whose own requests therefore cannot wait for it: the member has to log in anew. */
const isOfLock = ({ config }: HttpFailure) =>
  appLock.isOn && /user\/(check(Pin|Pwd)|changePin)/.test(config.url)

/** Whether the lock's request was refused because a step is due. */
export const isLockBeforeStep = (failure: HttpFailure): boolean =>
  stepDue(failure) !== undefined && isOfLock(failure)

/**
 * Parks a request until the member has confirmed their settings or the privacy terms, then sends it again. In the middle of
 * a login it fails: there the answer to the login itself says what is due.
 */
export function confirmationDetour(failure: HttpFailure): Promise<HttpAnswer> | undefined {
  const step = stepDue(failure)
  if (!step || !userCore.isLoggedIn() || router.currentRoute.value.fullPath === '/importantSettings')
    return undefined
  if (isLockBeforeStep(failure)) return undefined

  return askToConfirmStep(step).then(
    () => resend(failure),
    () => Promise.reject(failure),
  )
}
