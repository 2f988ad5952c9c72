/*
 * Fetches the maintenance work and the repairs of an asset within date bounds and turns the
 * answers into records. Both requests take the same path: post, make sure the answer holds the
 * expected list, then read its entries one by one. The work is then regrouped by task.
 */
import { postToAssets } from '@/common/assets/assetManagementApi'
import { ensureHolds } from '@/core/http/answers'
import type { PpmTaskRecord, WorkGroupRecord } from '@/housekeeping/works/workRecords'
import { toWorkGroup, type WireWorkGroup } from '@/housekeeping/works/workWire'
import { readEach } from '@/lib/wire'
import type { TaskRecord } from '@/tasks/item/taskRecord'
import { toTask } from '@/tasks/item/toTask'
import type { WireTask } from '@/tasks/item/wireTask'
import type { DateBounds } from './dateRanges'

export interface TaskWork {
  task: PpmTaskRecord
  work: WorkGroupRecord[]
}

/** A work that serves several tasks stands under each of them. */
function groupByTask(works: WorkGroupRecord[]): TaskWork[] {
  // A Map keeps the order in which tasks first appear. Work A for tasks 1 and 2, then B for task
  // 2, gives 1: [A] and 2: [A, B].
  const groups = new Map<number, TaskWork>()
  for (const work of works) {
    // The later work's copy of a task replaces the earlier one, but the task keeps its place. Work
    // without tasks appears nowhere.
    for (const task of work.tasks)
      groups.set(task.ID, { task, work: [...(groups.get(task.ID)?.work ?? []), work] })
  }
  return [...groups.values()]
}

export async function getPpmWork(objID: number, bounds: DateBounds): Promise<TaskWork[]> {
  const body = { objID, type: 'asset', basicSettingsType: 'ppm', ...bounds }
  const answer = await postToAssets<{ work?: WireWorkGroup[] }>('workPerWorkUnit', body)
  return groupByTask(readEach(ensureHolds(answer, 'work').work, (work) => toWorkGroup(work, 'ppm')))
}

export async function getRepairs(assetID: number, bounds: DateBounds): Promise<TaskRecord[]> {
  const answer = await postToAssets<{ repairEvents?: WireTask[] }>('repairListByAsset', {
    assetID,
    ...bounds,
  })
  return readEach(ensureHolds(answer, 'repairEvents').repairEvents, toTask)
}
