import { RefusedError } from '@/core/http/answers'
import { HttpFailure } from '@/core/http/request'
import { t } from '@/i18n/lang'
import { isRecord } from '@/lib/wire'
import { alert } from '@/shell/screen/alert'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { tmCollideModal } from './tmCollideModal'

const COLLISIONS: unknown[] = ['DAYID_COLLISION', 'two appointments of repeat are on the same date']

/** The uploads wrap a failed request in an error of their own. */
function requestOf(failure: unknown): HttpFailure | RefusedError | undefined {
  if (failure instanceof HttpFailure || failure instanceof RefusedError) return failure
  return failure instanceof Error ? requestOf(failure.cause) : undefined
}

function codesOf(failure: unknown): unknown[] {
  const data = requestOf(failure)?.data
  return isRecord(data) && Array.isArray(data.errors) ? data.errors : []
}

/** What the server has refused, by the form's fields. */
export const familyRefusals = (failure: unknown): { headline?: string } =>
  codesOf(failure).includes('HEADLINE_TOO_LONG') ? { headline: t('The title is too long.', 'tasks') } : {}

/** Tells the member why nothing was saved. The form itself says so when its headline is too long. */
export function showSaveFailure(failure: unknown, kind: string): void {
  const request = requestOf(failure)
  const [code] = codesOf(failure)
  if (request && COLLISIONS.includes(code))
    void unlessDismissed(tmCollideModal.open(request, kind !== 'EVENT'))
  else if (code === 'NO_VALID_USER_LEFT')
    void alert(t('All recipient accounts are deactivated. Please select different recipients.', 'tasks'))
  else if (request instanceof HttpFailure && request.status <= 0)
    void alert(t('Sorry, the submission of the data failed. Please check your internet connection.', 'tasks'))
  else void alert(t('Sorry, saving the entry failed. You can inform the support team.', 'tasks'))
}
