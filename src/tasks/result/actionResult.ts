import type { TaskActionRecord, TaskRecord } from '../item/taskRecord'
import type { FieldValue } from '../item/tasksApi'

export interface ActionResult {
  /** Markup. */
  text?: string
  ticket?: string | null
  additionalFields?: FieldValue[]
}

/**
 * Asks the member for what an action needs and hands it to `send`, which tells whether it was sent and rejects after a
 * failure. Then the input can be kept and sent again.
 */
export type AskForResult = (
  item: TaskRecord,
  action: TaskActionRecord,
  send: (result: ActionResult) => Promise<boolean>,
) => Promise<unknown>
