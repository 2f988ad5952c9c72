/*
 * Counts a list of works for a progress display, by condition and by status.
 */
import { isFinished } from '@/common/housekeeping/status/statuses'
import type { WorkGroupRecord } from '../../works/workRecords'

export function countersOf(works: readonly WorkGroupRecord[]) {
  const withCondition = (condition: string) =>
    works.filter(({ conditions }) => conditions.includes(condition))
  // Open is whatever is not finished: 5 works with 2 finished leave 3 open.
  const finished = works.filter(({ workStatus }) => isFinished(workStatus)).length
  return {
    workCount: works.length,
    workCount_stay: withCondition('stay').length,
    workCount_checkout: withCondition('checkout').length,
    statusCount_done: finished,
    statusCount_open: works.length - finished,
  }
}
