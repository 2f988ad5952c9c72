/*
 * Builds a past out of the tasks and room works that the state already holds, and appends it to
 * the list of pastOf. taskPast derives creations, state changes and comments from a task, workPast
 * the latest finished and inspected rooms. seedPast joins both without sorting them together, and
 * a second call would add everything again.
 */
import { dayFromToday } from '../clock'
import { threadOf } from '../comments/store'
import { housekeepingOf } from '../housekeeping/state'
import { toDemoItem as workToItem } from '../housekeeping/toWire'
import { membersOfZub } from '../hotel/hotel'
import { pastOf, type PastHappening } from '../notifications/past'
import type { Demo } from '../state'
import { concernedBy } from '../tasks/access'
import { toDemoItem } from '../tasks/announce'
import { plainText } from '../tasks/names'
import { tasksOf } from '../tasks/store'
import { isHidden, type DemoTask } from '../tasks/task'

/**
 * A state without an entry, such as one that only reopens the task, makes taskPast skip that step
 * of the history.
 */
const BY_STATE: Partial<Record<string, string>> = {
  inProgress: 'accepted this',
  inProcess: 'started on this',
  inEvaluation: 'handed this in for approval',
  done: 'completed this',
  discarded: 'discarded this',
}

/**
 * A type without an entry, TASK for one, reads "assigned this task".
 */
const BY_KIND: Partial<Record<string, string>> = {
  REPAIR: 'reported this',
  GUEST: 'passed this on from a guest',
  TOOL1: 'recorded this complaint',
  WALK: 'planned this walk',
  INSPECTION: 'planned this inspection',
  TODO: 'added this to-do',
}

/** Enough rooms to show the morning's progress without drowning everything else. */
const SHOWN_WORKS = 4

function taskPast(demo: Demo, task: DemoTask, isFirstOfSeries: boolean): PastHappening[] {
  const item = toDemoItem(demo, task)
  const concerned = concernedBy(demo, task)
  // What all happenings of this task share. The readers are worked out once, from the task as it
  // stands now, not as it stood at the time.
  const told = (actorID: number, time: number, actionType: string, text: string) => ({
    item,
    actorID,
    time,
    actionType,
    text,
    toldIDs: concerned,
  })
  const everybody = membersOfZub(demo, task.zubID).map(({ ID }) => ID)
  // Only the first occurrence reports the creation, or a task repeated on ten days would be
  // created ten times. A TASK tells those concerned, the other types everybody.
  const creation = told(task.createrID, task.createTime, 'create', BY_KIND[task.type] ?? 'assigned this task')
  return [
    ...(isFirstOfSeries ? [{ ...creation, toldIDs: task.type === 'TASK' ? concerned : everybody }] : []),
    ...task.history.flatMap(({ createrID, createTime, stateString, result }) => {
      const text = BY_STATE[stateString]
      return text ? { ...told(createrID, createTime, 'changeState', text), quote: plainText(result) } : []
    }),
    ...threadOf(demo, `task:${task.eventID}`).comments.map(({ createrID, createTime, text, isReplyTo }) => ({
      ...told(createrID, createTime, 'addComment', isReplyTo ? 'replied' : 'commented'),
      quote: plainText(text),
    })),
  ]
}

function workPast(demo: Demo): PastHappening[] {
  const lastChanges = housekeepingOf(demo).works.flatMap((work) => {
    const change = work.changes.at(-1)
    // A work without changes has no last one and drops out here too.
    if (change?.newStatus !== 'done' || work.day !== dayFromToday(0)) return []
    // A work with a previous one is its inspection: the item is then the inspected work, and its
    // worker is the one told.
    const item = workToItem(demo, work.previous ?? work)
    return {
      item,
      text: work.previous ? 'inspected this' : 'finished this',
      actorID: change.userID,
      time: change.createTime,
      actionType: 'changeState',
      toldIDs: [work.previous?.userID ?? work.userID],
    }
  })
  // Sorted before the cut, so that the newest ones stay.
  return lastChanges.sort((a, b) => b.time - a.time).slice(0, SHOWN_WORKS)
}

/** Reads the other areas' seeds, so it runs after them. */
export function seedPast(demo: Demo): void {
  const tasks = tasksOf(demo).filter((task) => !isHidden(task))
  // Compares neighbours only, so the occurrences of a series must stand side by side. Hidden ones
  // are gone by now, so the first visible one counts.
  const ofTasks = tasks.flatMap((task, index) =>
    taskPast(demo, task, tasks[index - 1]?.taskID !== task.taskID),
  )
  pastOf(demo).push(...ofTasks, ...workPast(demo))
}
