import type { FollowingStep } from '@/common/unsent/followingSteps'
import { errorHandler } from '@/core/errors/errorHandler'
import { answerOfOwn } from '@/core/errors/outcome'
import { findOutcome, sendAnswers, statusAction, type SeenItem } from '../actions/statusAction'
import { createdItemOf } from '../fields/createPost'
import type { ActionField, TaskActionRecord } from '../item/taskRecord'

declare module '@/shell/intents/quivoraIntent' {
  interface IntentInfos {
    waitingAction?: WaitingAction
  }
}

/** An action that needs nothing but the new entry, which goes with it as the value of its first field. */
export interface WaitingAction {
  item: SeenItem
  action: TaskActionRecord
}

export const asGiven = ({ name, value, meta }: ActionField) => ({ name, value, meta })

export const runWaitingAction: FollowingStep<WaitingAction> = {
  async run({ item, action }, answer, isAgain) {
    const [field, ...others] = action.additionalFields
    const value = field && createdItemOf(answer, String(field.meta?.type))
    if (!value) return
    // An action of the item's own only notes the entry, which does no harm a second time.
    const findOut = () => findOutcome(item, action, {})
    if (isAgain && (await findOut()).is === 'there') return
    const hidden = others.filter(({ type }) => type === 'hidden')
    await sendAnswers(item)
    const result = { additionalFields: [{ ...field, value }, ...hidden].map(asGiven) }
    await statusAction(item, action, result).catch((failure: unknown) => answerOfOwn(failure, findOut))
  },
  tellRefusal: errorHandler.errorMessage,
}
