import { watch } from 'vue'
import { failureText } from '@/core/errors/errorHandler'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { noteFault } from '@/core/errors/uncaughtErrors'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { isOnline } from '@/core/session/connection'
import { userCore } from '@/core/session/userCore'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { DialogDismissed, unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { subjectOf } from '@/ui/dialogs/stack/dialogTitle'
import { noteSending } from '@/ui/gestures/meantTaps'
import { toast } from '@/ui/toast/toast'
import {
  endForm,
  isOnItsWay,
  openForms,
  useOpenForm,
  type LeaveQuestion,
  type OpenForm,
} from '@/ui/fields/openForms'
import { configOf } from './leaveQuestion'
import { headlineOf } from './leaving'

/** What the question says that follows the failure of a form which the member has left. */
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

/** Those on their way that set the same. */
function formerOf(form: OpenForm): OpenForm[] {
  const subject = form.sets?.()
  return [...openForms].filter(
    (one) => subject && one !== form && isOnItsWay(one) && one.sets?.() === subject,
  )
}

/**
 * Resolves if it is to be tried again, also by itself once it turns out to have arrived, and rejects once the input has been given up
 * or kept elsewhere. Whoever puts the question away has decided neither, so it comes again.
 */
async function askWhatNext(
  form: OpenForm,
  failure: unknown,
  question: LeaveQuestion,
  options: SentFormOptions,
): Promise<void> {
  const isOutdated = () => form.isOutdated
  let latest = failure
  while (!userCore.isCleared()) {
    if (isOutdated()) {
      await question.onDiscard?.()
      break
    }
    const config = {
      ...configOf({ ...question, hintText: textAbout(latest, options) }),
      outlivesScreen: true,
    }
    const opened = failure instanceof LostAnswer ? confirmModal.openInApp(config) : confirmModal.open(config)
    const again = config.buttons.find(({ id }) => id === 'cancel')
    // The next try then finds what has arrived. What has not is asked about anew, in words that say so.
    if (failure instanceof LostAnswer)
      watch(failure.isDone, (isDone) => (isDone && again ? opened.close(again) : opened.dismiss()))
    watch(isOutdated, () => opened.dismiss())
    const answer = await unlessDismissed(opened)
    // Asked again before that, they could do nothing else.
    while (!isOnline() && answer?.id === 'cancel')
      await new Promise((resolve) => rootBus.once('online', resolve))
    if (isOutdated()) continue
    if (answer?.id === 'cancel') return
    try {
      if (answer?.id === 'delete') await question.onDiscard?.()
      if (answer && (answer.id === 'delete' || (await question.saveDraft?.()) !== false)) break
    } catch (reason) {
      latest = reason
    }
  }
  throw new DialogDismissed('given up')
}

/**
 * Returns what sends the calling form. Meanwhile its fields take no input, and whoever leaves it hears that it is on its way.
 * If it fails after that, the member decides what becomes of their input.
 */
export function useSentForm(options: SentFormOptions = {}) {
  const form = useOpenForm()

  /** None while the form is before the member, who then sees the failure there. */
  function questionAfterFailure(): LeaveQuestion | undefined {
    if (form.phase !== 'away' && !form.hasNext?.()) return undefined
    const question = form.question?.() ?? (form.reopen && {})
    if (!question || question.saveDraft) return question
    return { ...question, saveDraft: form.reopen, draftText: t('Edit', 'mobileApp') }
  }

  async function attempt<Saved>(send: () => Promise<Saved>, known: LeaveQuestion): Promise<Saved> {
    try {
      return await send()
    } catch (failure) {
      if (failure instanceof LostAnswer) form.noteTry(form.tried ?? {})
      const question = questionAfterFailure()
      if (!question) throw failure
      noteFault(failure)
      await askWhatNext(form, failure, { ...question, ...known }, options)
      return attempt(send, known)
    }
  }

  function end(isSent: boolean): void {
    form.endSending(isSent)
    if (form.phase !== 'away') return
    endForm(form)
    if (!isSent) return
    toast.success(t('Saved', 'mobileApp'))
    // The screen on show may list what was saved.
    rootBus.emit('readAnew', 'outdated')
  }

  return async function sendForm<Saved>(send: () => Promise<Saved>): Promise<Saved> {
    form.startSending()
    const former = formerOf(form)
    let isSent = false
    try {
      const sending = attempt(send, {
        // Read now, since the member may be on another screen when it fails.
        headline: headlineOf(form),
        excerpt: options.excerpt?.() ?? (form.dialog && subjectOf(form.dialog)),
        stayText: t('Try again', 'mobileApp'),
        primary: 'cancel',
      })
      noteSending(sending)
      const saved = await sending
      isSent = true
      for (const one of former) one.markOutdated()
      return saved
    } finally {
      end(isSent)
    }
  }
}
