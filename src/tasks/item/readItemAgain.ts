import { readAgain } from '@/common/sending/readAgain'
import { isAsked } from './occurrences'
import type { TaskKey, TaskRecord } from './taskRecord'
import { tasksApi } from './tasksApi'

/** The item as it is now, right before it is changed. */
export const readItemAgain = async (item: TaskKey): Promise<TaskRecord> =>
  (await readAgain(tasksApi.detail(item, { background: true }), ({ event }) => isAsked(event, item))).event
