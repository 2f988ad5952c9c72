import { router } from '@/core/navigation/router'
import { path } from '@/lib/path'
import { workUnitName } from '../works/workFacts'
import type { WorkGroupRecord } from '../works/workRecords'

/** The address of the page that has only the minibars of the work's room. It outlasts the work. */
export const minibarPage = ({ workUnit, day }: WorkGroupRecord): string =>
  router.resolve({
    path: path`/housekeeping/minibar/${workUnit.ID}/${day}`,
    query: { unit: workUnitName(workUnit) },
  }).fullPath
