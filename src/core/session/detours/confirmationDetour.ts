import type { HttpAnswer, HttpFailure } from '@/core/http/request'
import { router } from '@/core/navigation/router'
import { rootBus } from '@/lib/rootBus'
import { dialogs } from '@/ui/dialogs/dialogs'
import { followUpPath } from '../entryRoutes'
import type { FollowUp } from '../sessionInfo'
import { userCore } from '../userCore'
import { resend } from './resend'

const followUps: Partial<Record<string, FollowUp>> = {
  'importantSettings required': 'acceptionRequired',
  reconfirmPrivacy: 'reconfirmPrivacy',
}

/** Shared by all parked requests, so that each returns to the address from before the detour. */
let detour: Promise<void> | undefined
let returnAddress: string | undefined

/** Parks a request until the member has confirmed their settings or the privacy terms, then sends it again. */
export function confirmationDetour(failure: HttpFailure): Promise<HttpAnswer> | undefined {
  const step = failure.status === 401 && followUps[failure.field('reason')]
  const { path, fullPath } = router.currentRoute.value
  if (!step || fullPath === '/importantSettings') return undefined

  // Also while a detour is open: a member who has stepped back from it would otherwise wait for ever.
  if (path !== followUpPath(step)) {
    // A login that is under way knows itself where to go on.
    if (userCore.isLoggedIn() && path !== '/reconfirmPrivacy') returnAddress = fullPath
    dialogs.dismissAll()
    void router.replace(followUpPath(step))
  }
  detour ??= returnAfterConfirmation()
  return detour.then(() => resend(failure))
}

async function returnAfterConfirmation(): Promise<void> {
  await new Promise<void>((resolve) => rootBus.once('importantSettingsComplete', resolve))
  const address = returnAddress
  detour = returnAddress = undefined
  if (address) await router.replace(address)
}
