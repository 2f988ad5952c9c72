import { failureText } from '@/core/errors/errorHandler'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { isOnline } from '@/core/session/connection'
import { userCore } from '@/core/session/userCore'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { DialogDismissed, unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { subjectOf } from '@/ui/dialogs/stack/dialogTitle'
import { secondTap } from '@/ui/gestures/secondTap'
import { toast } from '@/ui/toast/toast'
import { endForm, useOpenForm, type LeaveQuestion } from '@/ui/fields/openForms'
import { configOf } from './leaveQuestion'
import { headlineOf } from './leaving'

/** How a form that has been left is spoken of after a failure, and returned to. */
export interface SentFormOptions {
  /** The words by which the member knows what they have entered. There may be several forms of a kind. */
  excerpt?: () => string
  /** What the server has refused, if the form can tell. */
  reasonOf?: (failure: unknown) => string | undefined
}

function textAbout(failure: unknown, { reasonOf }: SentFormOptions): string {
  if (failure instanceof LostAnswer) return failureText(failure)
  const text = t('This has not been saved. What you have entered is still here.', 'mobileApp')
  // A question of the save itself may have ended with the screen.
  if (failure instanceof DialogDismissed) return text
  const reason = failure instanceof WordedFailure ? undefined : reasonOf?.(failure)
  return `${text}\n\n${reason ?? failureText(failure)}`
}

/**
 * Resolves if it is to be tried again, and rejects once the input has been given up or kept elsewhere. Whoever puts the
 * question away has decided neither, so it comes again.
 */
async function askWhatNext(failure: unknown, left: LeaveQuestion, options: SentFormOptions): Promise<void> {
  const question: LeaveQuestion = {
    ...left,
    excerpt: options.excerpt?.() ?? left.excerpt,
    stayText: t('Try again', 'mobileApp'),
    primary: 'cancel',
  }
  let latest = failure

  async function keep(): Promise<boolean> {
    try {
      return (await question.saveDraft?.()) !== false
    } catch (reason) {
      latest = reason
      return false
    }
  }

  while (!userCore.isCleared()) {
    const config = configOf({ ...question, hintText: textAbout(latest, options) })
    const answer = await unlessDismissed(confirmModal.open({ ...config, outlivesScreen: true }))
    if (answer?.id === 'cancel') return
    if (answer?.id === 'delete') await question.onDiscard?.()
    if (answer?.id === 'delete' || (answer && (await keep()))) break
  }
  throw new DialogDismissed('given up')
}

/**
 * For a form that sends what the member has entered. While it does, its fields are held, and whoever leaves it hears that it
 * is on its way. The function returned sends it: after a failure that finds the member gone, they decide what becomes of
 * their input.
 */
export function useSentForm(options: SentFormOptions = {}) {
  const form = useOpenForm()

  /** `known` is by what the member knows it wherever they are by then. */
  async function attempt<Saved>(
    send: () => Promise<Saved>,
    known: Pick<LeaveQuestion, 'headline' | 'excerpt'>,
  ): Promise<Saved> {
    try {
      return await send()
    } catch (failure) {
      form.isInDoubt ||= failure instanceof LostAnswer
      const question = form.question?.() ?? (form.reopen && {})
      if (!question || !(form.phase === 'left' || form.hasNext?.())) throw failure
      const editing = { saveDraft: form.reopen, draftText: t('Edit', 'mobileApp') }
      await askWhatNext(failure, { ...question, ...(!question.saveDraft && editing), ...known }, options)
      // Asked again before that, they could do nothing else.
      while (!isOnline()) await new Promise((resolve) => rootBus.once('online', resolve))
      return attempt(send, known)
    }
  }

  return function sendForm<Saved>(send: () => Promise<Saved>): Promise<Saved> {
    form.phase = 'sending'
    let isSent = false
    const known = { headline: headlineOf(form), excerpt: form.dialog && subjectOf(form.dialog) }
    const sending = attempt(send, known).then((saved) => {
      isSent = true
      if (form.phase === 'sending') form.phase = 'saved'
      else if (form.phase === 'left') {
        toast.success(t('Saved', 'mobileApp'))
        // What is on show has not been told of it.
        rootBus.emit('readAnew', 'outdated')
      }
      return saved
    })
    return sending.finally(() => {
      void secondTap.keepOut({ isSent })
      if (form.phase === 'left') endForm(form)
      else if (form.phase === 'sending') form.phase = 'open'
    })
  }
}
