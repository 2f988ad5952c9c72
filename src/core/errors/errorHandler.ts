import { t } from '@/i18n/lang'
import { isRecord, toNumber, toText } from '@/lib/wire'
import { dialogs as nativeDialogs } from '@/platform/dialogs'
import type { ConfirmButton, ConfirmDialogConfig } from '@/ui/dialogs/confirmConfig'
import { confirmModal, type ConfirmHandle } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import type { DialogRank } from '@/ui/dialogs/dialogs'
import { reportServerFault } from './feedbackWindow'
import { LostAnswer } from './lostAnswer'
import { noteFault } from './uncaughtErrors'
import { WordedFailure } from './WordedFailure'

export interface ErrorDialogOptions {
  headline?: string
  text?: string
  confirmButtonText?: string
  /** That of the dialog in which the request was made, so that the failure shows above it. */
  rank?: DialogRank
}

const SERVER_FAULTS = [500, 503, 504]

const statusTexts = (): Partial<Record<number, string>> => ({
  400: t('Bad Request', 'errorHandler'),
  401: t('Unauthorized', 'errorHandler'),
  403: t('Forbidden', 'errorHandler'),
  404: t('Not Found', 'errorHandler'),
  408: t('Request Timeout', 'errorHandler'),
  500: t('Internal Server Error', 'errorHandler'),
  503: t('Service Unavailable', 'errorHandler'),
  504: t('Gateway Timeout', 'errorHandler'),
  [-1]: t('No Internet Connection (offline mode)', 'errorHandler'),
})

function readFailure(failure: unknown): { status: number; hash: string } {
  const { status, data } = isRecord(failure) ? failure : {}
  return { status: toNumber(status), hash: isRecord(data) ? toText(data.hash) : '' }
}

const lostAnswerText = ({ sender }: LostAnswer): string =>
  sender === 'action' || sender === 'unlisted'
    ? t('No answer came, but this may have been done. Please check before you try again.', 'errorHandler')
    : t(
        'No answer came, but this may have been saved. Try again: it will not be saved twice.',
        'errorHandler',
      )

/** What went wrong with a request, in words for the member. */
export function failureText(failure: unknown): string {
  if (failure instanceof LostAnswer) return lostAnswerText(failure)
  if (failure instanceof WordedFailure) return failure.message
  return (
    statusTexts()[readFailure(failure).status] ??
    t('Sorry, an unexpected error occured. Please try again or inform the support team.', 'errorHandler')
  )
}

/** The open dialogs by their words, each with all the failures that it tells of: a lost line ends whatever is on its way. */
const told = new Map<string, { dialog: ConfirmHandle; failures: Set<unknown> }>()

function tell(failure: unknown, config: ConfirmDialogConfig): ConfirmHandle | undefined {
  const words = [config.headline, config.text, config.rank].join()
  const open = told.get(words)
  const { dialog, failures } = open ?? { dialog: confirmModal.open(config), failures: new Set() }
  failures.add(failure)
  if (failure instanceof LostAnswer)
    failure.onFound = (isDone) => {
      if (!isDone) return
      failures.delete(failure)
      if (!failures.size) dialog.dismiss()
    }
  if (open) return undefined
  told.set(words, { dialog, failures })
  const forget = () => told.delete(words)
  dialog.result.then(forget, forget)
  return dialog
}

async function showFailure(failure: unknown, options: ErrorDialogOptions): Promise<void> {
  const { status, hash } = readFailure(failure)
  const headline =
    failure instanceof LostAnswer ? t('No connection', 'mobileApp') : t('Action Failure', 'errorHandler')
  const text = (options.text ?? failureText(failure)) + (hash && ` Hash: ${hash}`)
  const buttons: ConfirmButton[] = [
    { id: 'ok', text: options.confirmButtonText ?? t('OK', 'errorHandler'), variant: 'primary' },
  ]
  if (!options.text && SERVER_FAULTS.includes(status) && !nativeDialogs.isAvailable) {
    buttons.push({ id: 'feedbackB', text: t('Support', 'errorHandler') })
  }

  const dialog = tell(failure, {
    headline: options.headline ?? headline,
    text,
    buttons,
    outlivesScreen: true,
    rank: options.rank,
  })
  if (dialog && (await unlessDismissed(dialog))?.id === 'feedbackB') reportServerFault(hash)
}

/** The one dialog for failed requests. */
export const errorHandler = {
  /** Can be passed to `catch` as it is. */
  errorMessage: (failure: unknown, options: ErrorDialogOptions = {}): void => {
    noteFault(failure)
    void showFailure(failure, options)
  },
}
