import type { HttpAnswer, HttpFailure } from '@/core/http/request'
import { router } from '@/core/navigation/router'
import { dialogs } from '@/ui/dialogs/dialogs'
import { completeFollowUp } from '../entryRoutes'
import type { FollowUp } from '../sessionInfo'
import { resend } from './resend'

const followUps: Partial<Record<string, FollowUp>> = {
  'importantSettings required': 'acceptionRequired',
  reconfirmPrivacy: 'reconfirmPrivacy',
}

/** Shared by all parked requests, so that each returns to the address from before the detour. */
let detour: Promise<void> | undefined

/** Parks a request until the member has confirmed their settings or the privacy terms, then sends it again. */
export function confirmationDetour(failure: HttpFailure): Promise<HttpAnswer> | undefined {
  const step = failure.status === 401 && followUps[failure.field('reason')]
  if (!step || router.currentRoute.value.fullPath === '/importantSettings') return undefined

  detour ??= takeDetour(step).finally(() => (detour = undefined))
  return detour.then(() => resend(failure))
}

async function takeDetour(step: FollowUp): Promise<void> {
  const { path, fullPath } = router.currentRoute.value
  dialogs.dismissAll()
  await completeFollowUp(step)
  // When the login itself led to the privacy screen, it also knows where to go on.
  if (path !== '/reconfirmPrivacy') await router.replace(fullPath)
}
