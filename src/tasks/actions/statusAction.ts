import { shallowReactive } from 'vue'
import { outcomeOfStep } from '@/common/sending/stepOutcome'
import { unclear, type Outcome } from '@/core/errors/outcome'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { statedAbsence } from '@/core/http/meansNotFound'
import { within } from '@/lib/within'
import { DialogDismissed } from '@/ui/dialogs/DialogDismissed'
import { textOnOneLine } from '@/ui/markup/inert'
import { answerQueue, itemOf } from '../checklist/engine/answerQueue'
import {
  keyOf,
  type StateChange,
  type TaskActionRecord,
  type TaskKey,
  type TaskRecord,
} from '../item/taskRecord'
import { withActions } from '../item/listingDetails'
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
    throw failure
  })

/** Sends it. Resolves with the item as the action left it. */
export const statusAction = (
  item: TaskKey,
  action: TaskActionRecord,
  result: ActionResult,
): Promise<TaskRecord> =>
  asStep(item, action, () => {
    const { text, ticket, additionalFields } = result
    const sent = { result: text || undefined, ticket: ticket ?? undefined, additionalFields }
    return tasksApi.doAction({ action: action.action, ...keyOf(item), userID: action.userID, ...sent })
  })

const OPEN = ['pending', 'inProgress', 'inProcess']

/** The states to which each action leads. What the item goes on offering, such as a reminder, leads to none. */
const LEADS_TO: Partial<Record<string, readonly string[]>> = {
  accept: ['inProgress', 'inProcess'],
  process: ['inProcess'],
  cancel: ['inProgress'],
  do: ['inEvaluation', 'done'],
  finish: ['done'],
  regress: OPEN,
  reopen: OPEN,
  dispatch: OPEN,
  discard: ['discarded'],
}

/** Whether the item's history tells of the action. */
export const isStep = ({ action }: TaskActionRecord): boolean => action in LEADS_TO

/** The item's state for whom the action is: each recipient may have their own. */
const stateFor = (item: TaskRecord, { userID = 'global' }: TaskActionRecord): string =>
  (userID === 'global' ? item : item.recipients.find(({ recipientID }) => recipientID === userID))
    ?.stateString ?? ''

/** Whether somebody has done already what the action does. */
export const isTaken = (item: TaskRecord, action: TaskActionRecord): boolean =>
  LEADS_TO[action.action]?.includes(stateFor(item, action)) ?? false

/** An item as its member has read it. */
export type SeenItem = TaskKey & Pick<TaskRecord, 'history'>

/** What has become of an action that was sent with that result, after a refusal as after a lost answer. */
export async function findOutcome(
  shown: SeenItem,
  action: TaskActionRecord,
  { text = '' }: ActionResult,
): Promise<Outcome<TaskRecord>> {
  const states = LEADS_TO[action.action]
  if (!states) return unclear
  const { event: now } = await tasksApi.detail(shown, { background: true })
  // Where each recipient has a state of their own, those of the others say nothing.
  const isAbout = (change: StateChange) =>
    now.options.finishType !== 'all' || !change.userID || change.userID === (action.userID ?? 'global')
  return outcomeOfStep({
    now: now.history?.filter(isAbout) ?? [],
    shown: shown.history?.filter(isAbout),
    authorOf: ({ createrID }) => createrID,
    isIt: ({ stateString, result }) =>
      states.includes(stateString || stateFor(now, action)) && textOnOneLine(result) === textOnOneLine(text),
    answer: () => withActions(now),
  })
}
