import { getCurrentScope, proxyRefs, watch } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { rememberPlace } from '@/core/navigation/rememberPlace'

export interface ItemAction<Subject, Choice, Answer> {
  /** The question that comes first. Nothing is sent without an answer to it, or after a no. */
  ask?: (subject: Subject) => Promise<Choice | false | undefined>
  send: (subject: Subject, choice: Choice) => Promise<Answer>
  /** What follows wherever the member is by then: the item is read again, or its lists are told. */
  after?: (subject: Subject, answer: Answer) => unknown
  /** Leads on from the item. An answer that comes late never takes a member away from where they have gone. */
  leave?: (subject: Subject, answer: Answer) => unknown
}

/** The steps of an action, for a screen that has to put several in a row. */
export function useItemSteps() {
  const scope = getCurrentScope()

  /** Answers whether anything was sent. */
  return async function perform<Subject, Choice, Answer>(
    { ask, send, after, leave }: ItemAction<Subject, Choice, Answer>,
    subject: Subject,
  ): Promise<boolean> {
    const isThere = rememberPlace()
    const choice = ask ? await ask(subject) : (true as Choice)
    if (choice === false || choice === undefined) return false
    const answer = await send(subject, choice)
    await after?.(subject, answer)
    if (!leave) return true
    if (isThere()) await leave(subject, answer)
    // A dialog that was opened meanwhile may be finished first.
    else if (scope?.active) scope.run(() => watch(isThere, () => leave(subject, answer), { once: true }))
    return true
  }
}

/**
 * Whatever a member does with an item. A double tap sends it once, a failure is told and leaves all as it was.
 *
 *     const deletion = useItemAction({
 *       ask: (post: PostRecord) => askToDelete(post),
 *       send: ({ ID }) => api.delete(ID),
 *       after: (post) => rootBus.emit('itemRemoved', post),
 *       leave: close,
 *     })
 */
export function useItemAction<Subject = void, Choice = true, Answer = unknown>(
  action: ItemAction<Subject, Choice, Answer>,
  onFailure?: (failure: unknown) => void,
) {
  const perform = useItemSteps()
  return proxyRefs(useAction((subject: Subject) => perform(action, subject), onFailure))
}
