/*
 * Reads status changes and the count of unconfirmed PMS fields for the housekeeping screens. Both
 * check the success of the answer before they convert anything.
 */
import { getDateTextFromSeconds } from '@/core/dates/dateTexts'
import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { readEach, toNumber, type WireNumber } from '@/lib/wire'
import type { WorkStatusChangeRecord } from '../works/workRecords'
import { toStatusChange, type WireStatusChange } from '../works/workWire'

/** A day's status changes in the routine groups, oldest first. */
export async function getStatusChanges(
  day: number,
  zubID: number,
  groups: readonly string[],
): Promise<WorkStatusChangeRecord[]> {
  // One request per routine group, in ascending order of time.
  const read = async (routineGroup: string | null) => {
    const request = ajax<{ workStatusChanges?: WireStatusChange[] }>('housekeeping/workStatusChange.json')
    const startTime = getDateTextFromSeconds(day)
    const answer = await request.post({ startTime, zubID, routineGroup, count: 'all', sort: 'time_ASC' })
    return readEach(ensureSuccess(answer).workStatusChanges, toStatusChange)
  }
  // Without groups a single request with null goes out, as an empty list would ask for nothing. If
  // one request fails, the whole read fails.
  const changes = await Promise.all((groups.length ? groups : [null]).map(read))
  // Each answer is ordered only within itself: times 10, 30 and 20 from two groups must become 10,
  // 20, 30.
  return changes.flat().sort((a, b) => a.createTime - b.createTime)
}

/** How many PMS fields wait for an administrator's confirmation. */
export async function getPmsFieldsToConfirm(zubID: number): Promise<number> {
  const request = ajax<{ count?: WireNumber }>('api/dataAvailability/confirmCount', { params: { zubID } })
  return toNumber(ensureSuccess(await request.get(false)).count)
}
