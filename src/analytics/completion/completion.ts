/*
 * Fetches how far checklists were completed in the given zubs and period, and turns each record of
 * the answer into a row with its rate in percent. The number of scheduled tasks still to come is
 * returned beside the rows, as it belongs to no single task.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { readEach, toNumber, type WireList, type WireNumber } from '@/lib/wire'
import { sinceAndUntil, type Period } from '../period/period'

interface WireCompletion {
  taskID: WireNumber
  zubID: WireNumber
  title?: string | null
  total?: WireNumber | null
  done?: WireNumber | null
}

/** How far the checklists of one task have been completed. */
export interface CompletionRow {
  taskGroupID: number
  zubID: number
  name: string
  checkpointCount: number
  /** In percent; undefined without any checkpoints. */
  avgCompletion?: number
}

interface CompletionAnswer {
  result?: WireList<WireCompletion>
  /** How many scheduled tasks are still to come. */
  pendingScheduled?: WireNumber | null
}

function toRow({ taskID, zubID, title, total, done }: WireCompletion): CompletionRow {
  // A missing count becomes NaN rather than 0, so the rate stays undefined instead of claiming 0
  // percent. Dividing by a total of 0 gives NaN or Infinity, which `isFinite` also turns away. 3
  // of 8 gives 37.5, rounded to 38.
  const [all, finished] = [Number(total ?? NaN), Number(done ?? NaN)]
  const rate = Math.round((finished / all) * 100)
  return {
    taskGroupID: toNumber(taskID),
    zubID: toNumber(zubID),
    name: title ?? '',
    checkpointCount: toNumber(total),
    avgCompletion: Number.isFinite(rate) ? rate : undefined,
  }
}

export async function getCompletion(zubs: readonly number[], period: Period) {
  const answer = await ajax<CompletionAnswer>('tasks2/getStatistics').post({
    zubs,
    // Of all kinds.
    types: [],
    ...sinceAndUntil(period),
  })
  const { result, pendingScheduled } = ensureHolds(answer, 'result')
  return { rows: readEach(result, toRow), pendingScheduledTasks: toNumber(pendingScheduled) }
}
