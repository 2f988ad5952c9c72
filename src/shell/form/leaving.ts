import { watch } from 'vue'
import { isNavigationFailure, NavigationFailureType } from 'vue-router'
import { errorHandler } from '@/core/errors/errorHandler'
import { router } from '@/core/navigation/router'
import { toNumber } from '@/lib/wire'
import { confirmModal, type ConfirmHandle } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type OpenDialog } from '@/ui/dialogs/dialogs'
import { stepBack } from '../screen/stepBack'
import { buildQuestion, type CustomAction, type LeaveQuestion } from './leaveQuestion'
import { questionWhileSending, sentFormIn } from './sentForm'

/** A form that is not left unasked. */
export interface LeaveGuard {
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

interface Answer {
  id: string
  action?: CustomAction
}

const guards = new Set<LeaveGuard>()
/** Those that let the member pass, while the way out is being taken. */
const released = new Set<LeaveGuard>()
let asked: { guard: LeaveGuard; dialog: ConfirmHandle } | undefined
let deciding: Promise<void> | undefined
let lastAttempt = 0
/** The attempt to leave in which the member has answered last. */
let latest = 0

/** A dialog that has just closed is still there until it has faded. */
const isOver = ({ dialog }: LeaveGuard) => dialog !== undefined && !dialogs.stack.includes(dialog)
const isHolding = (guard: LeaveGuard) =>
  guards.has(guard) && !released.has(guard) && !isOver(guard) && guard.hasUnsaved()

/** What lies on top comes first. */
const byHeight = (a: LeaveGuard, b: LeaveGuard) => heightOf(b) - heightOf(a)
const heightOf = ({ dialog }: LeaveGuard) => (dialog ? dialogs.stack.indexOf(dialog) : -1)

/** The ID of the chosen button. The question ends by itself when it `holds` no longer. */
async function ask(
  guard: LeaveGuard,
  config: Parameters<typeof confirmModal.open>[0],
  holds: () => boolean = () => true,
) {
  const dialog = confirmModal.open(config)
  asked = { guard, dialog }
  const stop = watch(holds, () => dialog.dismiss())
  const answer = await unlessDismissed(dialog).finally(() => {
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
  const attempt = ++lastAttempt
  const answers = new Map<LeaveGuard, Answer>()
  const findNext = () =>
    [...guards]
      .filter((guard) => (!dialog || guard.dialog === dialog) && !answers.has(guard) && isHolding(guard))
      .sort(byHeight)[0]

  for (let guard = findNext(); guard; guard = findNext()) {
    const sent = sentFormIn(guard.dialog)
    const { config, actions } = sent
      ? questionWhileSending(sent, guard.question())
      : buildQuestion(guard.question(), guard.dialog)
    const id = await ask(guard, config, sent?.isSending)
    latest = attempt
    const action = actions.find(({ button }) => button.id === id)
    if (!id || (id !== 'delete' && !action)) return
    if (action?.preventDismiss) {
      await action.actionFunction()
      return
    }
    answers.set(guard, { id, action })
  }

  const outcomes = await Promise.all([...answers.values()].map(({ action }) => action?.actionFunction()))
  // Saving a draft may never end, so the next way out asks again, and what is chosen then holds.
  if (outcomes.includes(false) || latest !== attempt) return
  asked?.dialog.dismiss()

  for (const guard of answers.keys()) released.add(guard)
  for (const guard of answers.keys()) guard.dialog?.dismiss()
  const isTaken = await Promise.resolve(take()).finally(() => {
    for (const guard of answers.keys()) released.delete(guard)
  })
  if (!isTaken) return
  // The form may still be there: the address can change within its screen.
  for (const [guard, { id }] of answers) {
    const { onDismiss, saveDraft, deleteCurrentDraft } = guard.question()
    onDismiss?.(id)
    if (id === 'delete' && saveDraft) await deleteCurrentDraft?.()
  }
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

export const leaving = {
  /** Whether `guard` holds the member back. They are asked, and go on by themselves once they have agreed. */
  isHeld(guard: LeaveGuard, wayOut: WayOut): boolean {
    if (!isHolding(guard)) return false
    // While the question is open, further ways out only wait for its answer.
    if (!asked) deciding = askThenLeave(wayOut).catch(errorHandler.errorMessage)
    return true
  },

  /** Resolves once the member has answered, and is where they want to be. */
  whenDecided: () => deciding,

  add: (guard: LeaveGuard): void => void guards.add(guard),

  remove(guard: LeaveGuard): void {
    guards.delete(guard)
    if (asked?.guard === guard) asked.dialog.dismiss()
  },
}
