import { shallowReactive, watch, type EffectScope } from 'vue'
import { isNavigationFailure, NavigationFailureType } from 'vue-router'
import { errorHandler } from '@/core/errors/errorHandler'
import { router } from '@/core/navigation/router'
import { t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import type { ConfirmDialogConfig } from '@/ui/dialogs/confirmConfig'
import { confirmModal, type ConfirmHandle } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type OpenDialog } from '@/ui/dialogs/dialogs'
import { titleOf } from '@/ui/dialogs/stack/dialogTitle'
import { pageHeader } from '../header/pageHeader'
import { stepBack } from '../screen/stepBack'
import { configOf, type LeaveQuestion } from './leaveQuestion'

/** A form that is not left unasked. */
export interface LeaveGuard {
  /** That of the component which the form belongs to. */
  scope: EffectScope | undefined
  /** The dialog that it stands in. */
  dialog: OpenDialog | undefined
  hasUnsaved: () => boolean
  question: () => LeaveQuestion
}

interface WayOut {
  /** Only what stands in this dialog ends. */
  dialog?: OpenDialog
  /** Takes the way again. False when something else holds the member back. */
  take: () => boolean | Promise<boolean>
}

/** What the member has chosen for each form that a way out would end, by the ID of the button. */
type Answers = Map<LeaveGuard, string>

export const guards = shallowReactive(new Set<LeaveGuard>())
/** The open question. */
let asked: ConfirmHandle | undefined
/** Those of the latest attempt to leave in which the member has answered. */
let latest: Answers | undefined
/** While the way out is being taken: the forms in these let the member pass. */
let agreed: Answers | undefined
/** The forms that the member has chosen to leave since they last sent them. */
const givenUp = new WeakSet<EffectScope>()

/**
 * The forms that are on their way, by their guard's scope. Each is told if the member goes on meanwhile, and by which
 * question it can be decided later what becomes of the input.
 */
export const sentForms = shallowReactive(
  new Map<EffectScope | undefined, (question: LeaveQuestion) => void>(),
)

/** A dialog that has just closed is still there until it has faded. */
const isOver = ({ dialog }: LeaveGuard) => dialog !== undefined && !dialogs.stack.includes(dialog)
const isHolding = (guard: LeaveGuard) =>
  guards.has(guard) && !agreed?.has(guard) && !isOver(guard) && guard.hasUnsaved()

/** What lies on top comes first. */
const byHeight = (a: LeaveGuard, b: LeaveGuard) => heightOf(b) - heightOf(a)
const heightOf = ({ dialog }: LeaveGuard) => (dialog ? dialogs.stack.indexOf(dialog) : -1)

const questionWhileSending = (headline: string): ConfirmDialogConfig => ({
  headline,
  text: t('This is still being saved. You can leave, and it will go on.', 'mobileApp'),
  buttons: [
    { id: 'leave', text: t('Leave', 'mobileApp') },
    { id: 'cancel', text: t('Wait', 'attachments'), variant: 'primary' },
  ],
})

/** The ID of the chosen button. The question ends by itself with the form, or when that has been sent. */
async function ask(guard: LeaveGuard): Promise<string | undefined> {
  const { scope, dialog } = guard
  const leaveBehind = sentForms.get(scope)
  const headline = (dialog && titleOf(dialog)) ?? pageHeader.title
  const question = confirmModal.open(
    leaveBehind ? questionWhileSending(headline) : configOf(guard.question(), dialog),
  )
  asked = question
  const stop = watch(
    () => guards.has(guard) && sentForms.get(scope) === leaveBehind,
    () => question.dismiss(),
    { flush: 'sync' },
  )
  const answer = await unlessDismissed(question).finally(() => {
    stop()
    asked = undefined
  })
  if (answer?.id === 'leave') leaveBehind?.({ ...guard.question(), headline })
  return answer?.id
}

/**
 * For a form that is about to be sent: a way out that still waits for its draft is called off. Gives whether the member has
 * chosen to leave the form since.
 */
export function chooseToStay(scope: EffectScope | undefined): () => boolean {
  latest = undefined
  if (scope) givenUp.delete(scope)
  return () => scope !== undefined && givenUp.has(scope)
}

/**
 * Asks about each form that the way out would end, once, and takes it when the member has agreed to all. Until then
 * nothing is saved or discarded: whoever declines one question finds everything as it was.
 */
async function askThenLeave({ dialog, take }: WayOut): Promise<void> {
  const answers: Answers = new Map()
  const findNext = () =>
    [...guards]
      .filter((guard) => (!dialog || guard.dialog === dialog) && !answers.has(guard) && isHolding(guard))
      .sort(byHeight)[0]

  for (let guard = findNext(); guard; guard = findNext()) {
    const id = await ask(guard)
    latest = answers
    if (!id || id === 'cancel') return
    answers.set(guard, id)
    if (guard.scope) givenUp.add(guard.scope)
  }

  const drafts = [...answers].filter(([, id]) => id === 'draft')
  const outcomes = await Promise.all(drafts.map(([guard]) => guard.question().saveDraft?.()))
  // Saving a draft may never end, so the next way out asks again, and what is chosen then holds.
  if (outcomes.includes(false) || latest !== answers) return
  asked?.dismiss()

  agreed = answers
  for (const guard of answers.keys()) guard.dialog?.dismiss()
  const isTaken = await Promise.resolve(take()).finally(() => (agreed = undefined))
  if (!isTaken) return
  // The form may still be there: the address can change within its screen.
  for (const [guard, id] of answers) if (id === 'delete') await guard.question().onDiscard?.()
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
    const wanted = pagePosition()
    return {
      async take() {
        // A step of the browser has been undone since. Taken as a new one, it would lead back to the form.
        const steps = wanted - pagePosition()
        return steps ? stepInPage(steps) : !isAborted(await router.push(address))
      },
    }
  },
  of: (dialog: OpenDialog): WayOut => ({ dialog, take: () => dialog.dismiss() }),
}

/** Whether `guard` holds the member back. They are asked, and go on by themselves once they have agreed. */
export function isHeld(guard: LeaveGuard, wayOut: WayOut): boolean {
  if (!isHolding(guard)) return false
  // While the question is open, further ways out only wait for its answer.
  if (!asked) askThenLeave(wayOut).catch(errorHandler.errorMessage)
  return true
}
