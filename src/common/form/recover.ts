import { onScopeDispose, type EffectScope } from 'vue'
import type { LostAnswer } from '@/core/errors/lostAnswer'
import { unlessRefused } from '@/core/http/refusals'
import { rootBus } from '@/lib/rootBus'
import { untilAnswered } from '@/lib/useRetries'
import { within } from '@/lib/within'

/** Mostly the server can be asked at once what has come of a write, and then nobody has to hear of a lost answer. */
const PATIENCE_MS = 2000

type FindOut<Answer> = () => Promise<Answer | undefined> | undefined

export type OnLate<Answer> = (answer: Answer, lost: LostAnswer) => unknown

/** What is on show may be out of date. */
export const readAnew = () => rootBus.emit('readAnew', 'outdated')

/** Asks the server until it answers what has come of a write. What is on show is read anew if that is nothing. */
async function settle<Answer>(findOut: FindOut<Answer>): Promise<Answer | undefined> {
  let isOpen = true
  // What lies under an item that is left before that would go on showing it.
  onScopeDispose(() => isOpen && readAnew())
  const answer = await untilAnswered(() => unlessRefused(Promise.resolve(findOut())))
  isOpen = false
  if (answer === undefined) readAnew()
  return answer
}

/**
 * For what was sent without an answer: gives that after all, or rejects with the failure if it takes too long. What comes out
 * later goes to `onLate`, as long as the scope lasts.
 */
export async function recover<Answer>(
  failure: LostAnswer,
  findOut: FindOut<Answer>,
  scope?: EffectScope,
  onLate?: OnLate<Answer>,
): Promise<Answer> {
  const outcome = scope?.active && scope.run(() => settle(findOut))
  if (!outcome) throw failure
  const answer = await within(PATIENCE_MS, outcome)
  if (answer !== undefined) return answer
  void outcome.then((late) => late !== undefined && onLate?.(late, failure))
  throw failure
}
