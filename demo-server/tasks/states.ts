import { DAY, HOUR, now } from '../clock'
import type { CompletionWindow, DemoRecipient, DemoTask, TaskState, WorkState } from './task'

const PROGRESS: WorkState[] = ['pending', 'inProgress', 'inProcess', 'inEvaluation', 'done', 'discarded']
const SECONDS = { hours: HOUR, days: DAY, weeks: 7 * DAY, months: 30 * DAY }

const lengthOf = ({ step, type }: CompletionWindow) => step * SECONDS[type]

/** Somebody still has to work on it. */
export const isOpen = (state: TaskState): boolean => ['pending', 'inProgress', 'inProcess'].includes(state)

export const isClosed = (state: TaskState): boolean => state === 'done' || state === 'discarded'

export const isTooEarly = ({ completeEarly, deadline }: DemoTask): boolean =>
  completeEarly !== undefined && now() < deadline - lengthOf(completeEarly)

export function recipientState(task: DemoTask, { state }: DemoRecipient): TaskState {
  if (task.isInDispatch) return 'inDispatch'
  const { completeSubsequently, deadline } = task
  const isTooLate = completeSubsequently && deadline > 0 && now() > deadline + lengthOf(completeSubsequently)
  return isTooLate && isOpen(state) ? 'expired' : state
}

/**
 * The state that a member sees: a recipient who did not create the item sees their own, everybody else that of the
 * recipient who is furthest behind.
 */
export function stateOf(task: DemoTask, viewerID?: number): TaskState {
  const own = task.recipients.find(({ userID }) => userID === viewerID && userID !== task.createrID)
  const [last] = task.recipients.toSorted((a, b) => PROGRESS.indexOf(a.state) - PROGRESS.indexOf(b.state))
  const recipient = own ?? last
  return recipient ? recipientState(task, recipient) : 'inProgress'
}
