/*
 * Sifts a load failure twice before the member hears of it: by its kind and the app's state, which
 * also choose the text, then by two flags that outlive the list that failed.
 */
import { HttpFailure } from '@/core/http/request'
import { activity } from '@/core/session/activity'
import { isOnline } from '@/core/session/connection'
import { t } from '@/i18n/lang'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'

let isAsking = false
let ignoreLoadErrors = false

/** Nothing for a failure that the member knows of already, or did not wait for. */
function loadErrorText(error: unknown): string | undefined {
  const failure = error instanceof HttpFailure ? error : undefined
  const isIpLock = failure?.status === 403 && failure.field('error').startsWith('IP not allowed')
  if (isIpLock || failure?.isAborted || activity.inBackground) return undefined
  // An error that is no `HttpFailure`, such as a `TypeError`, gets the feedback text too. Only a
  // failure whose status is not above 0 goes on to the connection text.
  if (!failure || failure.status > 0) {
    return t('Could not load the list. Please send us feedback on this.', 'mobileApp')
  }
  if (!isOnline()) return undefined
  return t('The list could not be retrieved. Please check your internet connection.', 'mobileApp')
}

/** One dialog at a time for all lists. "Ignore errors" silences it until the app reloads. */
export async function showLoadError(error: unknown): Promise<void> {
  const text = loadErrorText(error)
  if (!text || isAsking || ignoreLoadErrors) return
  // Set before the `await`, so that a second failure meanwhile already finds it.
  isAsking = true
  try {
    const buttons: ConfirmButton[] = [
      { id: 'ignore', text: t('Ignore errors', 'mobileApp') },
      { id: 'cancel', text: t('Close', 'mobileApp'), variant: 'primary' },
    ]
    const chosen = await unlessDismissed(
      confirmModal.open({ headline: t('Loading error', 'mobileApp'), text, buttons }),
    )
    ignoreLoadErrors = chosen?.id === 'ignore'
  } finally {
    // Also after a throw, or no later failure could open a dialog.
    isAsking = false
  }
}
