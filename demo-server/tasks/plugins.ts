import type { DetailAnswer } from '@/tasks/item/tasksApi'
import type { WireTask } from '@/tasks/item/wireTask'
import { defineState, type Demo } from '../state'
import type { DemoTask } from './task'
import type { Deed } from './workflow'

/** What another area adds to items, such as their comments, attachments or checklists. */
export interface TaskPlugin {
  /** Further fields wherever the item is sent, listings included. */
  entry?: (task: DemoTask, viewerID: number) => WireTask
  /** Further fields of the whole item. The `attachements` of all plug-ins are joined. */
  detail?: (task: DemoTask, viewerID: number) => WireTask
  /** Further fields beside `event` in the detail's answer. */
  answer?: (task: DemoTask, viewerID: number) => Partial<DetailAnswer>
  /** After a status action, with the upload ticket of its result. */
  onAction?: (task: DemoTask, deed: Deed, ticket: string) => void
}

export const pluginsOf = defineState((): TaskPlugin[] => [])

export function extendTasks(demo: Demo, plugin: TaskPlugin): void {
  pluginsOf(demo).push(plugin)
}
