/*
 * Turns a refusal because of the member's network into a dialog, and their choice into the outcome
 * of the failed request. A failure that qualifies is held until the dialog closes; then the
 * request is sent again or the original failure is thrown. One flag for the whole app keeps a
 * second dialog from opening meanwhile.
 */
import type { HttpAnswer, HttpFailure } from '@/core/http/request'
import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { appLock } from '@/lib/appLock'
import { isRecord, toFlag } from '@/lib/wire'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { askToLogOut } from '../askToLogOut'
import { resend } from './resend'

/**
 * True while the dialog is open. Lock failures that arrive then get `undefined` from
 * `ipLockDetour`, so the caller goes on to its next detour.
 */
let isAsking = false

/** An area that is open to certain networks only: the member may try again, go back or log out. */
export function ipLockDetour(failure: HttpFailure): Promise<HttpAnswer> | undefined {
  const isLocked = failure.status === 403 && failure.field('error').startsWith('IP not allowed')
  // The router has no current route before the first screen.
  const { path } = router.resolve(router.options.history.location)
  const isBackgroundRead = path === '/home' || failure.config.url.includes('/api/partner')
  return isLocked && !isAsking && !isBackgroundRead ? followChoice(failure) : undefined
}

async function followChoice(failure: HttpFailure): Promise<HttpAnswer> {
  isAsking = true
  // The flag falls before the choice is acted on, so it does not suppress a new dialog if the
  // resent request is refused too.
  const choice = await unlessDismissed(openLockDialog(failure)).finally(() => (isAsking = false))
  if (choice?.id === 'tryAgain') return resend(failure)
  // Without a choice the member goes back, as with the Back button. Neither way is awaited: the
  // request fails at once.
  void (choice?.id === 'logout' ? askToLogOut() : appHistory.leave())
  throw failure
}

function openLockDialog(failure: HttpFailure) {
  const isEverythingLocked = isRecord(failure.data) && toFlag(failure.data.globalLock)
  return confirmModal.open({
    headline: t('IP lock', 'admin'),
    outlivesScreen: true,
    // Checking the PIN may be what is refused.
    rank: appLock.isOn ? 'session' : undefined,
    description: [
      {
        content: t(
          'This area is only accessible from certain networks (IP addresses)! Please try it again from another access point.',
          'admin',
        ),
        style: { fontWeight: 'bold' },
      },
      {
        content: t('You may also ask your admin to unlock your current IP, if it is a static one.', 'admin'),
      },
      { content: `${t('Your current IP is', 'admin')}: ${failure.field('currentIP')}` },
    ],
    buttons: [
      ...(isEverythingLocked ? [] : [{ id: 'back', text: t('Back', 'admin') }]),
      { id: 'tryAgain', text: t('Try again', 'admin') },
      { id: 'logout', text: t('Logout', 'admin'), variant: 'danger' },
    ],
  })
}
