import { shallowReactive, watch } from 'vue'
import { t } from '@/i18n/lang'
import { isRecord, toNumber, toText } from '@/lib/wire'
import { dialogs as nativeDialogs } from '@/platform/dialogs'
import type { ConfirmButton } from '@/ui/dialogs/confirmConfig'
import { confirmModal } from '@/ui/dialogs/confirmModal'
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

function lostAnswerText({ sender, isDone }: LostAnswer): string {
  if (isDone.value === false)
    return sender === 'action'
      ? t('Something went wrong. Please try again.', 'mobileApp')
      : t('This has not been saved. What you have entered is still here.', 'mobileApp')
  return sender === 'action' || sender === 'unlisted'
    ? t('No answer came, but this may have been done. Please check before you try again.', 'errorHandler')
    : t(
        'No answer came, but this may have been saved. Try again: it will not be saved twice.',
        'errorHandler',
      )
}

/** What went wrong with a request, in words for the member. */
export function failureText(failure: unknown): string {
  if (failure instanceof LostAnswer) return lostAnswerText(failure)
  if (failure instanceof WordedFailure) return failure.message
  return (
    statusTexts()[readFailure(failure).status] ??
    t('Sorry, an unexpected error occured. Please try again or inform the support team.', 'errorHandler')
  )
}

/** What could not be done to which item. The member may be at another one by the time they hear of it. */
const itemNames = new WeakMap<Error, string>()

/** The words of the open dialogs: what a lost line ends at once is told once, unless each is about something else. */
const told = new Set<string>()

async function showFailure(failure: unknown, options: ErrorDialogOptions): Promise<void> {
  const { status, hash } = readFailure(failure)
  const lost = failure instanceof LostAnswer ? failure : undefined
  const itemName = failure instanceof Error && itemNames.get(failure)
  const what = lost ? t('No connection', 'mobileApp') : t('Action Failure', 'errorHandler')
  const headline = [options.headline ?? what, itemName].filter(Boolean).join(': ')
  const textNow = () => (options.text ?? failureText(failure)) + (hash && ` Hash: ${hash}`)
  const words = [headline, textNow(), options.rank].join()
  if (told.has(words) && !lost && !itemName) return
  told.add(words)

  const buttons: ConfirmButton[] = [
    { id: 'ok', text: options.confirmButtonText ?? t('OK', 'errorHandler'), variant: 'primary' },
  ]
  if (!options.text && SERVER_FAULTS.includes(status) && !nativeDialogs.isAvailable) {
    buttons.push({ id: 'feedbackB', text: t('Support', 'errorHandler') })
  }
  const { rank } = options
  const config = shallowReactive({ headline, text: textNow(), buttons, outlivesScreen: true, rank })
  const dialog = lost ? confirmModal.openInApp(config) : confirmModal.open(config)
  if (lost) watch(lost.isDone, (isDone) => (isDone ? dialog.dismiss() : (config.text = textNow())))
  const answer = await unlessDismissed(dialog)
  told.delete(words)
  if (answer?.id === 'feedbackB') reportServerFault(hash)
}

/** The one dialog for failed requests. */
export const errorHandler = {
  /** Can be passed to `catch` as it is. */
  errorMessage: (failure: unknown, options: ErrorDialogOptions = {}): void => {
    noteFault(failure)
    void showFailure(failure, options)
  },

  /** Has the item named wherever the failure is told. */
  noteItem(failure: unknown, name: string): void {
    if (failure instanceof Error) itemNames.set(failure, name)
  },
}
