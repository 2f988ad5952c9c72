/*
 * Works out who last had a work and when it started and finished. Both functions fall back to the
 * assigned member, without times, if the work has not begun. `cleaningRow` takes its times from
 * the work and looks up the change that matches, while `maintenanceRow` relies on the changes
 * alone.
 */
import { isFinished } from '@/common/housekeeping/status/statuses'
import { translateWorkStatusToText } from '@/common/housekeeping/status/workStatusTexts'
import type { WorkGroupRecord } from '../../works/workRecords'
import { isWaiting } from '../workRules'

/** Who last had a work, and from when to when. */
export interface RowFacts {
  currentStatusText?: string
  lastUserID?: number
  startedTime?: number
  finishedTime?: number
}

const isNotBegun = (status: string) => isWaiting(status) || status === 'abort'

/** From the first start to the last finish. */
export function cleaningRow(work: WorkGroupRecord): RowFacts {
  const { statusChanges, workStatus, workStatusText: currentStatusText } = work
  if (!statusChanges.length || isNotBegun(workStatus)) return { currentStatusText, lastUserID: work.userID }

  const startedTime = work.timeFirstStart || undefined
  const finishedTime = (isFinished(workStatus) && work.timeLastFinish) || undefined
  // Finished at 400 after a start at 100, the change at 400 names the member; unfinished, the one
  // at 100 does.
  const change = statusChanges.findLast(({ newStatus, createTime }) =>
    finishedTime
      ? isFinished(newStatus) && createTime === finishedTime
      : newStatus === 'in_progress' && createTime === startedTime,
  )
  return { currentStatusText, lastUserID: change?.userID, startedTime, finishedTime }
}

/** From the latest start to the finish that followed it. */
export function maintenanceRow(work: WorkGroupRecord): RowFacts {
  const { statusChanges } = work
  const currentStatusText = translateWorkStatusToText(work, work)
  const latest = statusChanges.at(-1)
  if (!latest || isNotBegun(latest.newStatus)) return { currentStatusText, lastUserID: work.userID }

  // After a start at 100, a finish at 200 and a start at 300, only the last counts, so there is no
  // finish.
  const startIndex = statusChanges.findLastIndex(({ newStatus }) => newStatus === 'in_progress')
  const start = statusChanges[startIndex]
  const finish = statusChanges.slice(startIndex + 1).find(({ newStatus }) => isFinished(newStatus))
  return {
    currentStatusText,
    lastUserID: (finish ?? start)?.userID,
    startedTime: start?.createTime,
    finishedTime: finish?.createTime,
  }
}
