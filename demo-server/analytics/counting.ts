import type { Call } from '../api'
import { dayOfText, dayOfTime, now } from '../clock'
import type { Fields } from '../fields'
import { memberOf, zubIDsOf } from '../hotel/hotel'
import { USER } from '../hotel/ids'
import type { Demo } from '../state'
import { visibleTasks } from '../tasks/listing'
import { stateOf } from '../tasks/states'
import { TASK_KINDS, type DemoTask } from '../tasks/task'

/** Unix seconds; `to` is the first second after the period. */
export interface Span {
  from: number
  to: number
}

export function spanOfTexts(body: Fields): Span {
  return {
    from: body.has('minDate') ? dayOfText(body.text('minDate')) : 0,
    to: body.has('maxDate') ? dayOfText(body.text('maxDate'), 1) : Infinity,
  }
}

export const spanOfSeconds = (body: Fields): Span => ({
  from: body.number('start', 0),
  to: body.has('end') ? body.number('end') + 1 : Infinity,
})

/** Each day of a series is entered as it begins. */
export const asEntered = (task: DemoTask): DemoTask =>
  task.repeat ? { ...task, createTime: Math.max(task.createTime, dayOfTime(task.deadline)) } : task

/**
 * The items that the caller's lists show for the same zub and period, finished ones included. Of a connected hotel
 * they know the figures, though none of the items.
 */
export function countedTasks(demo: Demo, { body, userID, zubID }: Call, { from, to }: Span): DemoTask[] {
  const type = body.text('type', '')
  const types = type === 'TASKS' ? TASK_KINDS : type ? [type] : ['REPAIR', 'GUEST', 'TOOL1']
  const wantedZub = body.number('zubID', zubID)
  const isOwn = zubIDsOf(memberOf(demo, userID)).includes(wantedZub)
  return visibleTasks(demo, isOwn ? userID : USER.manager, types)
    .map(asEntered)
    .filter(
      (task) =>
        task.zubID === wantedZub && task.createTime >= from && task.createTime < Math.min(to, now() + 1),
    )
}

/** When it was finished; undefined for what is not. */
export function doneTimeOf(task: DemoTask, viewerID: number): number | undefined {
  return stateOf(task, viewerID) === 'done' ? task.history.at(-1)?.createTime : undefined
}

export function countBy<Entry>(entries: Entry[], keyOf: (entry: Entry) => string): Record<string, number> {
  const counts: Record<string, number> = {}
  for (const entry of entries) counts[keyOf(entry)] = (counts[keyOf(entry)] ?? 0) + 1
  return counts
}
