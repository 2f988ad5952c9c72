import { errorHandler } from '@/core/errors/errorHandler'
import { sendWatched } from '@/core/errors/lostAnswer'
import type { IntentResult } from '@/shell/intents/quivoraIntent'
import { statusAction } from '../actions/statusAction'
import { createdItemOf } from '../fields/createPost'
import type { ActionField, TaskActionRecord, TaskKey } from '../item/taskRecord'

declare module '@/shell/intents/quivoraIntent' {
  interface IntentInfos {
    waitingAction?: WaitingAction
  }
}

/** An action that needs nothing but the new entry, which goes with it as the value of its first field. */
export interface WaitingAction {
  item: TaskKey
  action: TaskActionRecord
}

export const asGiven = ({ name, value, meta }: ActionField) => ({ name, value, meta })

export async function runWaitingAction({ item, action }: WaitingAction, answer: IntentResult): Promise<void> {
  const [field, ...others] = action.additionalFields
  const value = field && createdItemOf(answer, String(field.meta?.type))
  if (!value) return
  const hidden = others.filter(({ type }) => type === 'hidden')
  const additionalFields = [{ ...field, value }, ...hidden].map(asGiven)
  await sendWatched(() => statusAction(item, action, { additionalFields }), 'action').catch(
    errorHandler.errorMessage,
  )
}
