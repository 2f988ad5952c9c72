import { isOutdated } from '../http/refusals'

/**
 * What has become of a write whose answer was lost, by what the server tells now. A promise of it only rejects while the server gives
 * no answer to that either.
 */
export type Outcome<Answer = true> =
  /** It has arrived. `isOwn` where the server tells that it was the member, and not a colleague. */
  | { is: 'there'; answer: Answer; isOwn?: boolean }
  /** It has not arrived yet. The server may still be at work on it. */
  | { is: 'missing' }
  /** Only the member can tell. */
  | { is: 'unclear' }

export const there = <Answer>(answer: Answer): Outcome<Answer> => ({ is: 'there', answer })
export const missing: Outcome<never> = { is: 'missing' }
export const unclear: Outcome<never> = { is: 'unclear' }

export const thereIf = (isThere: boolean): Outcome => (isThere ? there(true) : missing)

/** The step was taken, and it was the member who has taken it. */
export const ownStep = <Answer>(answer: Answer): Outcome<Answer> => ({ is: 'there', answer, isOwn: true })

/** The server refuses a step that is taken already. Gives its answer if it was the member who has taken it, and else rejects. */
export async function answerOfOwn<Answer>(
  refusal: unknown,
  find: () => Promise<Outcome<Answer>>,
): Promise<Answer> {
  const outcome = isOutdated(refusal) ? await find().catch(() => unclear) : unclear
  if (outcome.is === 'there' && outcome.isOwn) return outcome.answer
  throw refusal
}
