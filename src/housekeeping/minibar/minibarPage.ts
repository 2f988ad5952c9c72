import { router } from '@/core/navigation/router'
import { path } from '@/lib/path'
import { fullUnitName } from '../works/workFacts'
import type { WorkGroupRecord } from '../works/workRecords'

/** The address of the page that has only the minibars of the work's room. It outlasts the work. */
export const minibarPage = (work: WorkGroupRecord): string =>
  router.resolve({
    path: path`/housekeeping/minibar/${work.workUnit.ID}/${work.day}`,
    query: { unit: fullUnitName(work) },
  }).fullPath
