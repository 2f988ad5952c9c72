import type { WorkGroupRecord } from '../../works/workRecords'

/** Whoever does it has nothing left to do, though an inspection may follow. */
const isFinished = ({ workStatus }: WorkGroupRecord): boolean =>
  workStatus === 'done' || workStatus === 'inspection_pending'

export function countersOf(works: readonly WorkGroupRecord[]) {
  const withCondition = (condition: string) =>
    works.filter(({ conditions }) => conditions.includes(condition))
  const finished = works.filter(isFinished).length
  return {
    workCount: works.length,
    workCount_stay: withCondition('stay').length,
    workCount_checkout: withCondition('checkout').length,
    statusCount_done: finished,
    statusCount_open: works.length - finished,
  }
}
