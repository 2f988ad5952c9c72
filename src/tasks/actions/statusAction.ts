import { shallowReactive } from 'vue'
import { keyOf, type TaskActionRecord, type TaskKey, type TaskRecord } from '../item/taskRecord'
import { tasksApi, type FieldValue } from '../item/tasksApi'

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

let askForResult: AskForResult = () => Promise.resolve()

export function setResultRequiredCallback(ask: AskForResult): void {
  askForResult = ask
}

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

/** Hands `send` what the action needs, which the member is asked for first. */
export function withResult(
  item: TaskRecord,
  action: TaskActionRecord,
  send: (result: ActionResult) => Promise<boolean>,
): Promise<unknown> {
  const needsInput = action.needsResult || action.additionalFields.length > 0
  return needsInput ? askForResult(item, action, send) : send({})
}

/** Resolves with the item as the action left it. */
export async function statusAction(
  item: TaskRecord,
  { action, userID }: TaskActionRecord,
  { text, ticket, additionalFields }: ActionResult,
): Promise<TaskRecord> {
  running.set(slotOf(item), action)
  try {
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
