import { shallowReactive } from 'vue'
import { isOutdated } from '@/common/item/useItemAction'
import { failureText } from '@/core/errors/errorHandler'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { statedAbsence } from '@/core/http/meansNotFound'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { within } from '@/lib/within'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { textOnOneLine } from '@/ui/markup/inert'
import { answerQueue, itemOf } from '../checklist/engine/answerQueue'
import { keyOf, type TaskActionRecord, type TaskKey, type TaskRecord } from '../item/taskRecord'
import { withActions } from '../item/listingDetails'
import { isOffered } from '../item/offeredActions'
import { tasksApi } from '../item/tasksApi'
import type { ActionResult } from '../result/actionResult'

const LONGEST_READING_MS = 3000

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

/** Gives nothing while nobody can tell, for which the member need not wait. Rejects if the item has gone. */
export function readNow(item: TaskKey) {
  const reading = tasksApi.detail(item, { background: true }).catch((failure: unknown) => {
    if (statedAbsence(failure)) throw failure
    return undefined
  })
  return within(LONGEST_READING_MS, reading)
}

/** What the member has answered in the checklist would be refused after an action. Rejects if it has to stay on the phone. */
export const sendAnswers = (item: TaskKey): Promise<void> =>
  answerQueue.sendAll(itemOf(keyOf(item))).catch(async (failure: unknown) => {
    // With an item that has gone, its answers are refused in words of their own.
    if (failure instanceof WordedFailure) await readNow(item)
    throw new WordedFailure(failureText(failure))
  })

/** Sends it. Resolves with the item as the action left it. */
export const statusAction = (
  item: TaskKey,
  action: TaskActionRecord,
  { text, ticket, additionalFields }: ActionResult,
): Promise<TaskRecord> =>
  asStep(item, action, async () => {
    await sendAnswers(item)
    const body = {
      action: action.action,
      ...keyOf(item),
      userID: action.userID,
      result: text || undefined,
      ticket: ticket ?? undefined,
      additionalFields,
    }
    return tasksApi.doAction(body).catch((failure: unknown) => settleRefusal(failure, item, action, text))
  })

/** Nobody can tell of what the item goes on offering, such as a reminder, or never has. */
const isTraceable = ({ action, userID }: TaskActionRecord) => userID !== undefined && action !== 'remind'

/**
 * For an action that the server does not take any more: gives the item if the member has carried it out already, as with their
 * first answer in the checklist. Otherwise rejects with the reason.
 */
async function settleRefusal(
  failure: unknown,
  item: TaskKey,
  action: TaskActionRecord,
  text = '',
): Promise<TaskRecord> {
  if (!isOutdated(failure) || statedAbsence(failure) || !isTraceable(action)) throw failure
  const now = await readWithActions(item).catch((reason: unknown) => {
    throw statedAbsence(reason) ? reason : failure
  })
  const { userID } = action
  if (isOffered(now, action)) throw failure
  // Where each recipient has a state of their own, those of the others say nothing.
  const latest = now.history.findLast(
    (change) => now.options.finishType !== 'all' || !change.userID || change.userID === userID,
  )
  if (latest?.createrID === user.get().ID && textOnOneLine(latest.result) === textOnOneLine(text)) return now
  const isRecipient = userID === 'global' || now.recipients.some(({ recipientID }) => recipientID === userID)
  if (isRecipient && now.stateString !== 'discarded') throw failure
  throw new WordedFailure(t('No action available to you', 'tasks'))
}

const readWithActions = async (item: TaskKey) =>
  withActions((await tasksApi.detail(item, { background: true })).event)

/** After a lost answer: the item, if the action is no longer offered and the member's result stands in its history. */
export function findOutcome(
  item: TaskKey,
  action: TaskActionRecord,
  { text = '' }: ActionResult,
): Promise<TaskRecord | undefined> | undefined {
  if (!isTraceable(action)) return undefined
  return readWithActions(item).then((now) => {
    const own = now.history.findLast(({ createrID }) => createrID === user.get().ID)
    const isDone = !isOffered(now, action) && own && textOnOneLine(own.result) === textOnOneLine(text)
    return isDone ? now : undefined
  })
}
