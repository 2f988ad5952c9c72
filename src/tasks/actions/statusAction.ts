import { shallowReactive } from 'vue'
import { answerQueue, itemOf } from '../checklist/engine/answerQueue'
import { keyOf, type TaskActionRecord, type TaskKey, type TaskRecord } from '../item/taskRecord'
import { tasksApi } from '../item/tasksApi'
import type { ActionResult } from '../result/actionResult'

/** The name of the action under way, by item. */
const running = shallowReactive(new Map<string, string>())
const slotOf = ({ taskID, dayID }: TaskKey) => `${taskID},${dayID}`

/** Reactive. The item's buttons are disabled while one of its actions is under way. */
export const runningAction = (item: TaskKey): string | undefined => running.get(slotOf(item))

/** An action that no list of the item offers, such as "remindAll". */
export const plainAction = (action: string, text = ''): TaskActionRecord => ({
  action,
  text,
  needsResult: false,
  additionalFields: [],
})

/** Resolves with the item as the action left it. */
export async function statusAction(
  item: TaskRecord,
  { action, userID }: TaskActionRecord,
  { text, ticket, additionalFields }: ActionResult,
): Promise<TaskRecord> {
  running.set(slotOf(item), action)
  try {
    // What the member has answered in the checklist would be refused after it.
    await answerQueue.sendAll(itemOf(keyOf(item)))
    return await tasksApi.doAction({
      action,
      ...keyOf(item),
      userID,
      result: text || undefined,
      ticket: ticket ?? undefined,
      additionalFields,
    })
  } finally {
    running.delete(slotOf(item))
  }
}
