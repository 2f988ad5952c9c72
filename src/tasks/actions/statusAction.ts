import { shallowReactive } from 'vue'
import { failureText } from '@/core/errors/errorHandler'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { user } from '@/core/session/user'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { textOnOneLine } from '@/ui/markup/inert'
import { answerQueue, itemOf } from '../checklist/engine/answerQueue'
import { keyOf, type TaskActionRecord, type TaskKey, type TaskRecord } from '../item/taskRecord'
import { withActions } from '../item/listingDetails'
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

/** A step of the action, for which the item's buttons wait. */
export async function asStep<Answer>(
  item: TaskKey,
  { action }: TaskActionRecord,
  perform: () => Promise<Answer>,
): Promise<Answer> {
  if (running.has(slotOf(item))) throw new DialogDismissed('It has been tapped elsewhere')
  running.set(slotOf(item), action)
  return perform().finally(() => running.delete(slotOf(item)))
}

/** Sends it. Resolves with the item as the action left it. */
export const statusAction = (
  item: TaskKey,
  action: TaskActionRecord,
  { text, ticket, additionalFields }: ActionResult,
): Promise<TaskRecord> =>
  asStep(item, action, async () => {
    // What the member has answered in the checklist would be refused after it. Without that, the action is not sent.
    await answerQueue.sendAll(itemOf(keyOf(item))).catch((failure: unknown) => {
      throw new WordedFailure(failureText(failure))
    })
    return tasksApi.doAction({
      action: action.action,
      ...keyOf(item),
      userID: action.userID,
      result: text || undefined,
      ticket: ticket ?? undefined,
      additionalFields,
    })
  })

/**
 * After a lost answer: the item, if the action is no longer offered and the member's result stands in its history. Nobody can
 * tell of what the item goes on offering, such as a reminder, or never has.
 */
export function findOutcome(
  item: TaskKey,
  { action, userID }: TaskActionRecord,
  { text = '' }: ActionResult,
): Promise<TaskRecord | undefined> | undefined {
  if (userID === undefined || action === 'remind') return undefined
  return tasksApi.detail(item, { background: true }).then(async ({ event }) => {
    const now = await withActions(event)
    const isOffered = now.actions?.elements[userID]?.some((one) => one.action === action)
    const own = now.history.findLast(({ createrID }) => createrID === user.get().ID)
    return !isOffered && own && textOnOneLine(own.result) === textOnOneLine(text) ? now : undefined
  })
}
