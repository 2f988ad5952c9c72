import type { TaskKey } from '@/tasks/item/taskRecord'
import { defineState, type Demo } from '../state'
import { membersOf } from './access'
import { dayIdOf, deadlinesOf } from './series'
import { isHidden, TASK_KINDS, withDefaults, type DemoTask, type NewTask, type TaskContent } from './task'

const stateOf = defineState(() => ({
  tasks: new Map<string, DemoTask>(),
  lastTaskID: 0,
  lastEventID: 10_000,
  lastTickets: new Map<number, number>(),
}))

const slotOf = ({ taskID, dayID }: TaskKey) => `${taskID},${dayID}`

/** Every occurrence, templates and drafts included. */
export const tasksOf = (demo: Demo): DemoTask[] => [...stateOf(demo).tasks.values()]

export const findTask = (demo: Demo, key: TaskKey): DemoTask | undefined =>
  stateOf(demo).tasks.get(slotOf(key))

export const putTask = (demo: Demo, task: DemoTask): void => void stateOf(demo).tasks.set(slotOf(task), task)

export const removeTask = (demo: Demo, key: TaskKey): void => void stateOf(demo).tasks.delete(slotOf(key))

/** All occurrences of the item, by day. */
export const seriesOf = (demo: Demo, { taskID }: TaskKey): DemoTask[] =>
  tasksOf(demo)
    .filter((task) => task.taskID === taskID)
    .sort((a, b) => a.dayID - b.dayID)

/** Brings the recipients' states in line with `realRecipients`. An item for nobody is its creator's own. */
export function assignRecipients(demo: Demo, task: DemoTask): void {
  const chosen = membersOf(demo, task.zubID, task.realRecipients)
  task.recipients = (chosen.length ? chosen : [task.createrID]).map((userID) => {
    const shared = task.options.finishType === 'all' ? undefined : task.recipients[0]?.state
    const state = shared ?? (task.options.needsAcception ? 'pending' : 'inProgress')
    return (
      task.recipients.find((known) => known.userID === userID) ?? { userID, state, since: task.createTime }
    )
  })
}

function nextTicket(demo: Demo, zubID: number): number {
  const { lastTickets } = stateOf(demo)
  const ticket = (lastTickets.get(zubID) ?? 1200) + 1
  lastTickets.set(zubID, ticket)
  return ticket
}

/** Whether its occurrences are told apart by their day. */
export const hasDays = (content: Pick<TaskContent, 'type' | 'isDraft'>): boolean =>
  [...TASK_KINDS, 'REPAIR', 'CALENDAR'].includes(content.type) && !isHidden(content)

/**
 * Stores an item with all its occurrences and gives the first. A `taskID` continues that series. A repair order takes
 * the next ticket number, unless it is of the past and has one.
 */
export function addTask(
  demo: Demo,
  { ticket, ...given }: NewTask & Pick<DemoTask, 'ticket'>,
  taskID = ++stateOf(demo).lastTaskID,
): DemoTask {
  const state = stateOf(demo)
  const content = withDefaults(given)

  function addOccurrence(deadline: number): DemoTask {
    const task: DemoTask = {
      ...structuredClone(content),
      taskID,
      dayID: hasDays(content) && deadline ? dayIdOf(deadline) : 0,
      eventID: ++state.lastEventID,
      deadline,
      recipients: [],
      history: [],
      updateHistory: [],
      ignorerIDs: [],
      readTimes: {},
      ticket:
        content.type === 'REPAIR' && !isHidden(content)
          ? (ticket ?? nextTicket(demo, content.zubID))
          : undefined,
      isInDispatch: content.dispatcher !== undefined,
    }
    assignRecipients(demo, task)
    putTask(demo, task)
    return task
  }

  const first = addOccurrence(content.deadline)
  if (hasDays(content)) deadlinesOf(content.deadline, content.repeat).slice(1).forEach(addOccurrence)
  return first
}
