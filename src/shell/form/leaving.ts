import { watch } from 'vue'
import { isNavigationFailure, NavigationFailureType } from 'vue-router'
import { errorHandler, failureText } from '@/core/errors/errorHandler'
import { LostAnswer } from '@/core/errors/lostAnswer'
import { router } from '@/core/navigation/router'
import { userCore } from '@/core/session/userCore'
import { t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import type { ConfirmDialogConfig } from '@/ui/dialogs/confirmConfig'
import { confirmModal, type ConfirmHandle } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type OpenDialog } from '@/ui/dialogs/dialogs'
import { titleOf } from '@/ui/dialogs/stack/dialogTitle'
import { isLetGo, openForms, unsavedForms, type LeaveQuestion, type OpenForm } from '@/ui/fields/openForms'
import { pageHeader } from '../header/pageHeader'
import { stepBack } from '../screen/stepBack'
import { configOf } from './leaveQuestion'

interface WayOut {
  /** Set if only this dialog is left, not the screen. */
  dialog?: OpenDialog
  /** Takes the way again. False when something else holds the member back. */
  take: () => boolean | Promise<boolean>
}

/** What the member has chosen for each form that a way out would end, by the ID of the button. */
type Answers = Map<OpenForm, { id: string; question: LeaveQuestion }>

/** The open question. */
let asked: ConfirmHandle | undefined
/** The answers of the latest attempt to leave. */
let latest: Answers = new Map()
/** The answers whose way out is being taken. Their forms let the member pass. */
let agreed: Answers | undefined

/** A dialog that has just closed is still there until it has faded. */
const isOver = ({ dialog }: OpenForm) => dialog !== undefined && !dialogs.stack.includes(dialog)

/** The question that holds the member back. After a logout there is nowhere to save to, and no form must stay on show. */
function questionOf(form: OpenForm): LeaveQuestion | undefined {
  const isFree = agreed?.has(form) || isLetGo(form) || isOver(form)
  return isFree || !openForms.has(form) || userCore.isCleared() ? undefined : form.question?.()
}

/** What lies on top comes first. */
const byHeight = (a: OpenForm, b: OpenForm) => heightOf(b) - heightOf(a)
const heightOf = ({ dialog }: OpenForm) => (dialog ? dialogs.stack.indexOf(dialog) : -1)

export const headlineOf = ({ dialog, question, title }: OpenForm): string =>
  question?.()?.headline ?? (dialog && titleOf(dialog)) ?? title?.() ?? pageHeader.title

const questionWhileSending = (headline: string): ConfirmDialogConfig => ({
  headline,
  text: t('This is still being saved. You can leave, and it will go on.', 'mobileApp'),
  buttons: [
    { id: 'leave', text: t('Leave', 'mobileApp') },
    { id: 'cancel', text: t('Wait', 'attachments'), variant: 'primary' },
  ],
})

/** Gives the ID of the chosen button. The question ends by itself with the form, or when that has been sent. */
export async function askAbout(form: OpenForm, question: LeaveQuestion): Promise<string | undefined> {
  const isSending = form.phase === 'sending'
  // "Discard" may take nothing back.
  const lost = form.tried && new LostAnswer(undefined, form.tried.isUnlisted ? 'unlisted' : 'form')
  const hintText = lost ? failureText(lost) : question.hintText
  const opened = confirmModal.open(
    isSending ? questionWhileSending(headlineOf(form)) : configOf({ ...question, hintText }, form.dialog),
  )
  asked = opened
  const stop = watch(
    () => openForms.has(form) && (form.phase === 'sending') === isSending,
    () => opened.dismiss(),
    { flush: 'sync' },
  )
  const answer = await unlessDismissed(opened).finally(() => {
    stop()
    asked = undefined
  })
  return answer?.id
}

/**
 * Asks about each form that the way out would end, once, and takes it when the member has agreed to all. Until then
 * nothing is saved or discarded: whoever declines one question finds everything as it was.
 */
async function askThenLeave({ dialog, take }: WayOut): Promise<void> {
  const answers: Answers = new Map()
  const findNext = () =>
    [...openForms]
      .filter((form) => (!dialog || form.dialog === dialog) && !answers.has(form))
      .sort(byHeight)
      .map((form) => ({ form, question: questionOf(form) }))
      .find(({ question }) => question)

  for (let next = findNext(); next?.question; next = findNext()) {
    const { form, question } = next
    const id = await askAbout(form, question)
    for (const one of [form, ...latest.keys()]) one.callOff()
    latest = answers
    // A comment leaves no screen by itself. Once it is sent, the member goes where they wanted to.
    if (!id && form.hasNext && !questionOf(form)) continue
    if (!id || id === 'cancel') return
    answers.set(form, { id, question })
  }

  const drafted = [...answers].filter(([, { id }]) => id === 'draft')
  try {
    const outcomes = await Promise.all(drafted.map(saveDraft))
    // Saving a draft may never end, so the member's next answer holds.
    if (!outcomes.includes(false) && latest === answers) await leave(answers, take)
  } finally {
    if (latest === answers) for (const form of answers.keys()) form.callOff()
  }
}

/** Holds the form's fields meanwhile: what is entered now would not be in the draft. */
function saveDraft([form, { question }]: [OpenForm, { question: LeaveQuestion }]): unknown {
  const outcome = question.saveDraft?.()
  // False: the member has to mend a field first.
  if (outcome !== false) form.startDraft()
  return outcome
}

/** Discards nothing before the way out has been taken. */
async function leave(answers: Answers, take: WayOut['take']): Promise<void> {
  asked?.dismiss()
  agreed = answers
  for (const form of answers.keys()) form.dialog?.dismiss()
  const isTaken = await Promise.resolve(take()).finally(() => (agreed = undefined))
  if (!isTaken) return
  // The form may still be there: the address can change within its screen.
  for (const { id, question } of answers.values()) if (id === 'delete') await question.onDiscard?.()
}

const isAborted = (failure: unknown) => isNavigationFailure(failure, NavigationFailureType.aborted)

const pagePosition = () => toNumber(router.options.history.state.position)

/** Resolves once the browser has taken its steps through the page's history. */
function stepInPage(steps: number): Promise<boolean> {
  return new Promise((resolve) => {
    const stop = router.afterEach((_to, _from, failure) => {
      stop()
      resolve(!isAborted(failure))
    })
    router.go(steps)
  })
}

export const waysOut = {
  back: (): WayOut => ({ take: async () => (await stepBack()) !== 'held' }),
  to(address: string): WayOut {
    const isStep = router.options.history.location === address
    const wanted = pagePosition()
    return {
      async take() {
        // A step of the browser has been undone since. Taken as a new one, it would lead back to the form.
        const steps = isStep ? wanted - pagePosition() : 0
        return steps ? stepInPage(steps) : !isAborted(await router.push(address))
      },
    }
  },
  of: (dialog: OpenDialog): WayOut => ({ dialog, take: () => dialog.dismiss() }),
}

/** Whether `form` holds the member back. They are asked, and go on by themselves once they have agreed. */
export function isHeld(form: OpenForm, wayOut: WayOut): boolean {
  if (!questionOf(form)) return false
  // While the question is open, further ways out only wait for its answer.
  if (!asked) askThenLeave(wayOut).catch(errorHandler.errorMessage)
  return true
}

// A logout passes.
window.addEventListener('beforeunload', (event) => {
  if (!userCore.isCleared() && unsavedForms().length) event.preventDefault()
})
