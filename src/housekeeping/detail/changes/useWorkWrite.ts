import { computed, ref } from 'vue'
import { useActionFailure, useItemSteps } from '@/common/item/useItemAction'
import type { Outcome } from '@/core/errors/outcome'
import { RefusedError } from '@/core/http/answers'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { workUnitName } from '../../works/workFacts'
import type { WorkContext } from '../workContext'

export interface WriteOptions<Answer> {
  /** Nothing is sent unless it agrees. */
  ask?: () => Promise<boolean>
  /** Rejects if the room is no longer as the member has read it. See `ensureAsShown`. */
  catchUp?: () => Promise<void>
  /** After a lost answer: what has become of it, by what the server tells of the work now. */
  findOut?: () => Promise<Outcome<NoInfer<Answer>>>
  /** The server refuses it once it is taken. If it was the member, that is no failure. */
  isStep?: boolean
  /** Tells the member that it has arrived. */
  confirm?: () => void
  /** Leads on from the work, which then need not be read again. */
  leave?: (answer: Answer) => unknown
}

/**
 * Sends changes of a work in the order given. The server decides what comes of them, so the screen is busy until
 * the work has been read again: the second half of a double tap cannot land on the next button.
 */
export function useWorkWrite({ work, reload }: Pick<WorkContext, 'work' | 'reload'>) {
  const steps = useItemSteps()
  const tellFailure = useActionFailure()
  // The work is read and its member asked before anything is sent, and they may be in another room by then.
  const nameOf = () => workUnitName(work.value.workUnit)
  const waiting = ref(0)
  let latest: Promise<unknown> = Promise.resolve()

  /** `send` waits for what came before. Rejects after a failure, for a form that keeps what was entered. */
  function inTurn<Answer>(send: (earlier: Promise<unknown>) => Promise<Answer>): Promise<Answer> {
    waiting.value++
    const outcome = send(latest).finally(() => waiting.value--)
    latest = outcome.catch(() => undefined)
    return outcome
  }

  /** For a tap: a failure is told. */
  async function write<Answer>(
    request: () => Promise<Answer>,
    { ask = () => Promise.resolve(true), confirm, leave, ...options }: WriteOptions<Answer> = {},
  ): Promise<void> {
    try {
      const follow = leave
        ? { after: confirm, leave: (_: unknown, answer: Answer) => leave(answer) }
        : {
            after() {
              confirm?.()
              return reload()
            },
          }
      await inTurn((earlier) =>
        steps(
          { ...options, ask: () => earlier.then(ask), send: () => request(), nameOf, ...follow },
          request,
        ),
      )
    } catch (failure) {
      if (!(failure instanceof DialogDismissed)) tellFailure(failure)
      if (failure instanceof RefusedError) await reload()
    }
  }

  return { inTurn, write, isBusy: computed(() => waiting.value > 0) }
}
