import { missing, ownStep, unclear, type Outcome } from '@/core/errors/outcome'
import { user } from '@/core/session/user'

interface Step<Change, Answer> {
  /** The item's history by now, oldest first. */
  now: readonly Change[]
  /** The same as the member has read it. Nothing where what they saw tells none, as the records of lists. */
  shown: readonly Change[] | undefined
  authorOf: (change: Change) => number
  isIt: (change: Change) => boolean
  answer: () => Answer | Promise<Answer>
}

/**
 * What has become of a step. It was taken if the item's history has told of it since its member has read that,
 * whatever has come after it.
 */
export async function outcomeOfStep<Change, Answer>({
  now,
  shown,
  authorOf,
  isIt,
  answer,
}: Step<Change, Answer>): Promise<Outcome<Answer>> {
  const isOwn = (change: Change) => authorOf(change) === user.get().ID
  const happened = now.slice(shown?.length)
  const index = happened.findLastIndex((change) => isOwn(change) && isIt(change))
  if (index < 0) return missing
  // It may be an earlier one of the same kind.
  if (!shown && index < happened.length - 1) return unclear
  return ownStep(await answer())
}
