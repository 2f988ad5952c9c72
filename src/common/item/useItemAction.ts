import { getCurrentScope, hasInjectionContext, proxyRefs, watch } from 'vue'
import { errorHandler } from '@/core/errors/errorHandler'
import { LostAnswer } from '@/core/errors/lostAnswer'
import type { Outcome } from '@/core/errors/outcome'
import { useAction, useFailureDialog, type Action } from '@/core/errors/useAction'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { statedAbsence } from '@/core/http/meansNotFound'
import { isOutdated } from '@/core/http/refusals'
import { rememberPlace } from '@/core/navigation/rememberPlace'
import { t } from '@/i18n/lang'
import { isRecord, toText } from '@/lib/wire'
import { absenceText } from '@/shell/detail/absenceText'
import { pageHeader } from '@/shell/header/pageHeader'
import { dialogs, useDialog } from '@/ui/dialogs/dialogs'
import { itemTitle } from '@/ui/dialogs/stack/dialogTitle'
import type { SentTry } from '@/ui/fields/openForms'
import { noteSending } from '@/ui/gestures/meantTaps'
import { nothingNew } from '../sending/newEntry'
import { createOnce, tellOutdated, type TryHolder } from '../sending/sendOnce'

export interface ItemAction<Subject, Choice, Answer> {
  /** The question that comes first. Nothing is sent without an answer to it, or after a no. */
  ask?: (subject: Subject) => Promise<Choice | false | undefined>
  /** For what would undo or accept what the member has not read: rejects if there is such. See `ensureAsShown`. */
  catchUp?: (subject: Subject, choice: Choice) => Promise<void>
  send: (subject: Subject, choice: Choice) => Promise<Answer>
  /**
   * After a lost answer: what has become of it, by what the server tells of the item now. For what takes the item away, see
   * `ifGone`. Without it, the member is asked before the action is sent again.
   */
  findOut?: (subject: Subject, choice: Choice) => Promise<Outcome<NoInfer<Answer>>>
  /** The server refuses it once it is taken. If it was the member, that is no failure. */
  isStep?: boolean
  /** Sent twice it comes to the same, as a vote does. So nobody is asked before it is sent again. */
  isRepeatable?: boolean
  /** What follows wherever the member is by then: the item is read again, or its lists are told. */
  after?: (subject: Subject, answer: Answer) => unknown
  /** By what the member knows the subject, where that has neither a title nor a page of its own. */
  nameOf?: (subject: Subject) => string
  /** Leads on from the item. An answer that comes late never takes a member away from where they have gone. */
  leave?: (subject: Subject, answer: Answer) => unknown
}

/** Tells of a failed action. */
export const useActionFailure = () =>
  useFailureDialog((failure) => {
    const absence = statedAbsence(failure)
    if (absence) return { text: absenceText(absence) }
    return isOutdated(failure)
      ? { text: t('This action failed. Maybe someone already did it.', 'tasks') }
      : {}
  })

/** What has failed before the step: that is no lost answer of the step's own. The item may have gone, or changed. */
function failEarly(failure: unknown): never {
  if (failure instanceof WordedFailure || statedAbsence(failure)) tellOutdated()
  throw failure instanceof LostAnswer ? failure.cause : failure
}

/** By what something is known, since it may have been read anew between two taps: its ID, or else what it consists of. */
function slotOf(thing: unknown, depth = 2): string {
  if (!isRecord(thing)) return String(thing)
  const { taskID, ID = taskID, dayID } = thing
  if (ID !== undefined || !depth) return [ID, dayID].join()
  return Object.values(thing)
    .map((fact) => slotOf(fact, depth - 1))
    .join()
}

/** What the member sees of the subject: its title, or that of the page that it stands on. */
function nameOnShow(subject: unknown): string {
  const { title, name } = isRecord(subject) ? subject : {}
  return toText(title) || toText(name) || itemTitle() || pageHeader.title
}

/** The steps of an action, for a screen that has to put several in a row. */
export function useItemSteps() {
  const scope = getCurrentScope()
  /** What may have arrived, by subject and choice. */
  const tries = new Map<unknown, SentTry>()
  function holderOf(subject: unknown, choice: unknown): TryHolder {
    // Two functions are never known to do the same.
    const slot =
      typeof subject === 'function' ? Symbol() : [subject, choice].map((thing) => slotOf(thing)).join(';')
    return {
      get tried() {
        return tries.get(slot)
      },
      noteTry(tried) {
        if (tried) tries.set(slot, tried)
        else tries.delete(slot)
      },
    }
  }

  async function perform<Subject, Choice, Answer>(
    { ask, catchUp, send, findOut, isStep, isRepeatable, after, leave }: ItemAction<Subject, Choice, Answer>,
    subject: Subject,
  ): Promise<boolean> {
    const isThere = rememberPlace()
    const choice = ask ? await ask(subject).catch(failEarly) : (true as Choice)
    if (choice === false || choice === undefined) return false
    async function finish(answer: Answer): Promise<void> {
      await after?.(subject, answer)
      // What lies under a dialog that has been left has not been told of it.
      if (scope && !scope.active) tellOutdated()
      if (!leave) return
      if (isThere()) await leave(subject, answer)
      // A dialog that was opened meanwhile may be finished first.
      else if (scope?.active) scope.run(() => watch(isThere, () => leave(subject, answer), { once: true }))
    }

    const holder = holderOf(subject, choice)
    const sendOnce = createOnce<Answer>(
      {
        sender: 'action',
        holder,
        catchUp: catchUp && (() => catchUp(subject, choice)),
        send: () => send(subject, choice),
        findOut: findOut && (() => findOut(subject, choice)),
        isStep,
        newest: isRepeatable ? nothingNew : undefined,
      },
      {
        onLate(answer) {
          holder.noteTry()
          return finish(answer)
        },
      },
    )
    const sending = sendOnce()
    // An impatient thumb does not mean the next step, which comes in the place of this one.
    if (isStep) noteSending(sending)
    await finish(await sending)
    return true
  }

  /** Answers whether anything was sent. */
  return <Subject, Choice, Answer>(
    action: ItemAction<Subject, Choice, Answer>,
    subject: Subject,
  ): Promise<boolean> => {
    // The member may have gone on by the time they hear that it has failed.
    const name = (action.nameOf ?? nameOnShow)(subject)
    return perform(action, subject).catch((failure: unknown) => {
      errorHandler.noteItem(failure, name)
      throw failure
    })
  }
}

/**
 * Whatever a member does with an item. A double tap sends it once, and a failure is told. The member then sees what has
 * become of the item: the answer may have been lost, or somebody else was faster.
 *
 *     const deletion = useItemAction({
 *       ask: (post: PostRecord) => askToDelete(post),
 *       send: ({ ID }): Promise<unknown> => api.delete(ID),
 *       findOut: ({ ID }) => ifGone(api.detail(ID, { background: true })),
 *       after: (post) => rootBus.emit('itemRemoved', post),
 *       leave: close,
 *     })
 */
export function useItemAction<Subject = void, Choice = true, Answer = unknown>(
  action: ItemAction<Subject, Choice, Answer>,
  onFailure?: (failure: unknown) => void,
) {
  const perform = useItemSteps()
  const dialog = hasInjectionContext() ? useDialog() : undefined
  const tellFailure = useActionFailure()
  let isThere = () => true
  /** A screen or a dialog that has been left says nothing any more. */
  const isOnShow = () => isThere() && (!dialog || dialogs.stack.includes(dialog))
  const steps: Action<[subject: Subject]> = useAction(
    (subject: Subject) => {
      isThere = rememberPlace()
      return perform(action, subject)
    },
    (failure) => (onFailure && isOnShow() ? onFailure(failure) : tellFailure(failure)),
  )
  return proxyRefs(steps)
}
