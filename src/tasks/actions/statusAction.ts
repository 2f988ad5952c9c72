import { shallowReactive } from 'vue'
import { errorHandler } from '@/core/errors/errorHandler'
import { LostAnswer, sendWatched } from '@/core/errors/lostAnswer'
import { HttpFailure } from '@/core/http/request'
import { t } from '@/i18n/lang'
import { disableNotifications } from '@/shell/items/itemRead'
import { alert } from '@/shell/screen/alert'
import { keyOf, type TaskActionRecord, type TaskKey, type TaskRecord } from '../item/taskRecord'
import { tasksApi, type FieldValue } from '../item/tasksApi'

export interface ActionResult {
  /** Markup. */
  text?: string
  ticket?: string | null
  additionalFields?: FieldValue[]
}

/** "invalid" says that the item is no longer as it is shown. The member has been told of both failures. */
export type ActionOutcome =
  { status: 'changed'; item: TaskRecord } | { status: 'cancelled' | 'invalid' | 'failed' }

/**
 * Asks the member for what an action needs and hands it to `send`. After a failure it may keep the input and send
 * again. Resolves with the last outcome, or as cancelled.
 */
export type AskForResult = (
  item: TaskRecord,
  action: TaskActionRecord,
  send: (result: ActionResult) => Promise<ActionOutcome>,
) => Promise<ActionOutcome>

let askForResult: AskForResult = () => Promise.resolve({ status: 'cancelled' })

export function setResultRequiredCallback(ask: AskForResult): void {
  askForResult = ask
}

/** The name of the action under way, by item. */
const running = shallowReactive(new Map<string, string>())
const slotOf = ({ taskID, dayID }: TaskKey) => `${taskID},${dayID}`
/** Actions whose answer was lost, until the item has been read again. */
const inDoubt = new Set<string>()
const nameOf = (item: TaskKey, { action, userID }: TaskActionRecord) => [slotOf(item), action, userID].join()
/** Ends the doubt, and tells whether there was any. */
export const settleDoubt = (item: TaskKey, action: TaskActionRecord) => inDoubt.delete(nameOf(item, action))

/** Reactive. The item's buttons are disabled while one of its actions is under way. */
export const runningAction = (item: TaskKey): string | undefined => running.get(slotOf(item))

/** An action that no list of the item offers, such as "remindAll". */
export const plainAction = (action: string, text = ''): TaskActionRecord => ({
  action,
  text,
  needsResult: false,
  additionalFields: [],
})

const needsInput = (action: TaskActionRecord): boolean =>
  action.needsResult || action.additionalFields.length > 0

function tell(failure: unknown, mayHaveArrived: boolean): ActionOutcome {
  if (failure instanceof HttpFailure && failure.field('errors') === 'INVALID_ACTION') {
    // It may have been the member, whom the item's new state tells more.
    if (!mayHaveArrived) void alert(t('This action failed. Maybe someone already did it.', 'tasks'))
    return { status: 'invalid' }
  }
  errorHandler.errorMessage(failure)
  return { status: 'failed' }
}

async function send(
  item: TaskRecord,
  action: TaskActionRecord,
  result: ActionResult,
): Promise<ActionOutcome> {
  if (runningAction(item)) return { status: 'cancelled' }
  running.set(slotOf(item), action.action)
  const request = {
    action: action.action,
    ...keyOf(item),
    userID: action.userID,
    result: result.text || undefined,
    ticket: result.ticket ?? undefined,
    additionalFields: result.additionalFields,
  }
  try {
    const changed = await sendWatched(() => tasksApi.doAction(request), 'action')
    settleDoubt(item, action)
    disableNotifications('tmEvent', { ...keyOf(changed), eventID: changed.eventID })
    return { status: 'changed', item: changed }
  } catch (failure) {
    if (!(failure instanceof LostAnswer)) return tell(failure, settleDoubt(item, action))
    inDoubt.add(nameOf(item, action))
    throw failure
  } finally {
    running.delete(slotOf(item))
  }
}

/**
 * Runs an action of any of the item's lists, asking first for a result that it needs. A failure is an outcome; only a lost
 * answer rejects.
 */
export async function statusAction(item: TaskRecord, action: TaskActionRecord): Promise<ActionOutcome> {
  if (!needsInput(action)) return send(item, action, {})
  const outcome = await askForResult(item, action, (result) => send(item, action, result))
  // Whoever gives up after a lost answer has to see what has become of the item.
  return outcome.status === 'cancelled' && settleDoubt(item, action) ? { status: 'invalid' } : outcome
}
