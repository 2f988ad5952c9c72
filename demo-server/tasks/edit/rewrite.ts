import { moveAnswers } from '../../checklists/store'
import { DAY } from '../../clock'
import type { Demo } from '../../state'
import { fail } from '../requested'
import { dayIdOf, deadlinesOf } from '../series'
import { addTask, assignRecipients, hasDays, putTask, removeTask, seriesOf } from '../store'
import type { DemoTask, NewTask } from '../task'

/** One that lasts all day ends as it starts, and its times stand for a day in UTC. */
function colliding({ title: name, appointment }: NewTask, start: number) {
  if (!appointment?.isAllDay) return { name, start, end: start + (appointment?.duration ?? 0) }
  const day = dayIdOf(start) * DAY
  return { name, start: day, end: day }
}

/** Two occurrences of one series cannot share a day. */
function refuseCollision(staying: DemoTask[], content: NewTask, deadlines: number[]): void {
  for (const start of deadlines) {
    const other = staying.find(({ dayID }) => dayID === dayIdOf(start))
    if (!other) continue
    fail(409, ['DAYID_COLLISION'], {
      errorInfo: {
        appointment1: colliding(content, start),
        appointment2: colliding(other, other.deadline),
      },
    })
  }
}

/** Changes one occurrence. It stays part of its series. */
export function rewriteOne(demo: Demo, task: DemoTask, content: NewTask & { deadline: number }): DemoTask {
  const others = seriesOf(demo, task).filter((other) => other !== task)
  refuseCollision(others, content, [content.deadline])
  removeTask(demo, task)
  const { taskID, dayID } = task
  Object.assign(task, content, { repeat: task.repeat })
  task.dayID = hasDays(task) && task.deadline ? dayIdOf(task.deadline) : 0
  moveAnswers(demo, { taskID, dayID }, task)
  assignRecipients(demo, task)
  putTask(demo, task)
  return task
}

/** Lays the series out anew from this occurrence on. A day that stays keeps what has happened on it. */
export function rewriteFollowing(
  demo: Demo,
  task: DemoTask,
  content: NewTask & { deadline: number },
): DemoTask {
  const series = seriesOf(demo, task)
  const following = series.filter(({ dayID }) => dayID >= task.dayID)
  const earlier = series.filter((other) => !following.includes(other))
  refuseCollision(earlier, content, deadlinesOf(content.deadline, content.repeat))

  for (const gone of following) removeTask(demo, gone)
  const first = addTask(demo, { createTime: task.createTime, ...content }, task.taskID)
  for (const fresh of seriesOf(demo, task).filter((other) => !earlier.includes(other))) {
    const before =
      fresh === first ? task : following.find((other) => other !== task && other.dayID === fresh.dayID)
    if (!before) continue
    const { eventID, recipients, history, updateHistory, ignorerIDs, readTimes, origin, answers } = before
    Object.assign(fresh, {
      eventID,
      recipients,
      history,
      updateHistory,
      ignorerIDs,
      readTimes,
      origin,
      answers,
    })
    moveAnswers(demo, before, fresh)
    assignRecipients(demo, fresh)
  }
  return first
}
