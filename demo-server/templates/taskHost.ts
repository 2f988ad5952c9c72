/*
 * Connects templates to the task store, where their content lies as hidden tasks. One host serves
 * tasks, walks and inspections, and a copy with its own rights area serves the calendar.
 */
import { Fields } from '../fields'
import type { Demo } from '../state'
import { findTask, removeTask, tasksOf } from '../tasks/store'
import { isHidden } from '../tasks/task'
import { templateHostsOf, type TemplateHost } from './hosts'

const keyOf = (taskID: number) => ({ taskID, dayID: 0 })

export function hostTaskTemplates(demo: Demo): void {
  const host: TemplateHost = {
    area: 'tmTemplate',
    find(itemID) {
      const item = findTask(demo, keyOf(itemID))
      // An ordinary task is treated as not found, so a template cannot point to one.
      return item && isHidden(item)
        ? { taskID: item.taskID, zubID: item.zubID, title: item.title }
        : undefined
    },
    remove: (itemID) => removeTask(demo, keyOf(itemID)),
    lastChange(key) {
      const fields = new Fields(key)
      const original = findTask(demo, {
        taskID: fields.number('taskID', 0),
        dayID: fields.number('dayID', 0),
      })
      // Undefined if the original is gone or has no update on record.
      return original?.updateHistory.at(-1)?.createTime
    },
    usedBy: (userID) =>
      tasksOf(demo)
        .filter((task) => task.createrID === userID && !isHidden(task))
        .map((task) => task.passed.templateID),
  }
  for (const kind of ['task', 'walk', 'inspection']) templateHostsOf(demo).set(kind, host)
  templateHostsOf(demo).set('calendar', { ...host, area: 'calendarTemplate' })
}
