import { getCurrentScope, onScopeDispose, proxyRefs, watch } from 'vue'
import { LostAnswer, sendWatched } from '@/core/errors/lostAnswer'
import { useAction, useFailureDialog, type Action } from '@/core/errors/useAction'
import { isFinalRefusal, isLackOfNetwork, unlessRefused } from '@/core/http/refusals'
import { HttpFailure } from '@/core/http/request'
import { rememberPlace } from '@/core/navigation/rememberPlace'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { untilAnswered } from '@/lib/useRetries'
import { within } from '@/lib/within'
import { useSentForm } from '@/shell/form/sentForm'

export interface ItemAction<Subject, Choice, Answer> {
  /** It sends what the member has entered around it. */
  isForm?: true
  /** The question that comes first. Nothing is sent without an answer to it, or after a no. */
  ask?: (subject: Subject) => Promise<Choice | false | undefined>
  send: (subject: Subject, choice: Choice) => Promise<Answer>
  /**
   * After a lost answer: gives it by what the server tells of the item now, or nothing if the action has not arrived. For
   * what takes the item away, see `ifGone`. Without it, what is on show is read anew.
   */
  findOut?: (subject: Subject, choice: Choice) => Promise<NoInfer<Answer> | undefined>
  /** What follows wherever the member is by then: the item is read again, or its lists are told. */
  after?: (subject: Subject, answer: Answer) => unknown
  /** Leads on from the item. An answer that comes late never takes a member away from where they have gone. */
  leave?: (subject: Subject, answer: Answer) => unknown
}

/** Mostly the server can be asked at once what has come of an action, and then nobody has to hear of a lost answer. */
const PATIENCE_MS = 2000

/** What is on show may be out of date. */
const readAnew = () => rootBus.emit('readAnew', 'outdated')

/** The item is no longer as it was on show. */
function isOutdated(failure: unknown): boolean {
  if (!(failure instanceof HttpFailure)) return isFinalRefusal(failure)
  return failure.field('errors') === 'INVALID_ACTION' || (isFinalRefusal(failure) && failure.status !== 403)
}

/** Tells of a failed action. */
export const useActionFailure = () =>
  useFailureDialog((failure) =>
    isOutdated(failure) ? { text: t('This action failed. Maybe someone already did it.', 'tasks') } : {},
  )

/** The steps of an action, for a screen that has to put several in a row. */
export function useItemSteps() {
  const scope = getCurrentScope()

  /** Asks the server until it answers what has come of an action. What is on show is read anew if that is nothing. */
  async function settle<Answer>(find: () => Promise<Answer | undefined>): Promise<Answer | undefined> {
    let isOpen = true
    // What lies under an item that is left before that would go on showing it.
    onScopeDispose(() => isOpen && readAnew())
    const answer = await untilAnswered(() => unlessRefused(find()))
    isOpen = false
    if (answer === undefined) readAnew()
    return answer
  }

  /** Answers whether anything was sent. */
  return async function perform<Subject, Choice, Answer>(
    { ask, send, findOut, after, leave }: ItemAction<Subject, Choice, Answer>,
    subject: Subject,
  ): Promise<boolean> {
    const isThere = rememberPlace()
    const choice = ask ? await ask(subject) : (true as Choice)
    if (choice === false || choice === undefined) return false
    const find = findOut && (() => findOut(subject, choice))

    async function finish(answer: Answer): Promise<void> {
      await after?.(subject, answer)
      if (!leave) return
      if (isThere()) await leave(subject, answer)
      // A dialog that was opened meanwhile may be finished first.
      else if (scope?.active) scope.run(() => watch(isThere, () => leave(subject, answer), { once: true }))
    }

    async function recover(failure: unknown): Promise<Answer> {
      if (!(failure instanceof LostAnswer) || !find || !scope?.active) {
        if (!isLackOfNetwork(failure)) readAnew()
        throw failure
      }
      const outcome = scope.run(() => settle(find)) ?? Promise.resolve(undefined)
      const answer = await within(PATIENCE_MS, outcome)
      if (answer !== undefined) return answer
      void outcome.then(async (late) => {
        if (late === undefined) return
        failure.takeBack?.()
        await finish(late)
      })
      throw failure
    }

    await finish(await sendWatched(() => send(subject, choice), 'action').catch(recover))
    return true
  }
}

/**
 * Whatever a member does with an item. A double tap sends it once, and a failure is told. The member then sees what has
 * become of the item: the answer may have been lost, or somebody else was faster.
 *
 *     const deletion = useItemAction({
 *       ask: (post: PostRecord) => askToDelete(post),
 *       send: ({ ID }) => api.delete(ID),
 *       findOut: ({ ID }) => ifGone(api.detail(ID, { background: true })),
 *       after: (post) => rootBus.emit('itemRemoved', post),
 *       leave: close,
 *     })
 */
export function useItemAction<Subject = void, Choice = true, Answer = unknown>(
  action: ItemAction<Subject, Choice, Answer>,
  onFailure: (failure: unknown) => void = useActionFailure(),
) {
  const perform = useItemSteps()
  const steps: Action<[subject: Subject]> = useAction(
    (subject: Subject) => sendForm(() => perform(action, subject)),
    onFailure,
  )
  const sendForm = action.isForm ? useSentForm() : (send: () => Promise<boolean>) => send()
  return proxyRefs(steps)
}
