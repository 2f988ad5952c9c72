import { getDateTextFromSeconds } from '@/core/dates/dateTexts'
import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { readEach, toNumber, type WireNumber } from '@/lib/wire'
import type { WorkStatusChangeRecord } from '../works/workRecords'
import { toStatusChange, type WireStatusChange } from '../works/workWire'

export interface StatusChangeQuery {
  day: number
  zubID: number
  routineGroup: string | null
  routineID?: number
  count?: 'all'
  sort?: 'time_ASC'
}

export async function getStatusChanges({
  day,
  ...query
}: StatusChangeQuery): Promise<WorkStatusChangeRecord[]> {
  const request = ajax<{ workStatusChanges?: WireStatusChange[] }>('housekeeping/workStatusChange.json')
  const answer = await request.post({ startTime: getDateTextFromSeconds(day), ...query })
  return readEach(ensureSuccess(answer).workStatusChanges, toStatusChange)
}

/** How many PMS fields wait for an administrator's confirmation. */
export async function getPmsFieldsToConfirm(zubID: number): Promise<number> {
  const request = ajax<{ count?: WireNumber }>('api/dataAvailability/confirmCount', { params: { zubID } })
  return toNumber(ensureSuccess(await request.get(false)).count)
}
