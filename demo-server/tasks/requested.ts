import type { TaskRights } from '@/tasks/item/taskRecord'
import { now } from '../clock'
import type { Fields } from '../fields'
import { Refusal } from '../refusals'
import type { Demo } from '../state'
import { maySee, rightsOn } from './access'
import { findTask, seriesOf } from './store'
import { spanOf, type DemoTask } from './task'

/** The task area refuses with an HTTP status, and names the reason in `errors`. */
export function fail(status: number, errors: string | string[], more: object = {}): never {
  throw new Refusal(status, { success: false, errors, ...more })
}

/** Day 0 stands for the next occurrence, or for the last if all are over. */
export function openedTask(demo: Demo, fields: Fields, userID: number, right?: keyof TaskRights): DemoTask {
  const taskID = fields.number('taskID')
  const series = fields.number('dayID', 0) ? [] : seriesOf(demo, { taskID, dayID: 0 })
  const next = series.find((task) => spanOf(task)[1] > now()) ?? series.at(-1)
  return requestedTask(demo, next ? fields.with({ dayID: next.dayID }) : fields, userID, right)
}

/** The item that the fields name, if the member may see it and holds the right. */
export function requestedTask(
  demo: Demo,
  fields: Fields,
  userID: number,
  right?: keyof TaskRights,
): DemoTask {
  const key = { taskID: fields.number('taskID'), dayID: fields.number('dayID') }
  const task = findTask(demo, key) ?? fail(404, 'NO_EVENT_FOUND')
  const isAllowed = maySee(demo, task, userID) && (!right || rightsOn(demo, task, userID)[right])
  return isAllowed ? task : fail(403, 'no access')
}
