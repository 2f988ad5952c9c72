import type { WorkStatus } from '@/common/housekeeping/status/statuses'
import { getDateTextFromSeconds } from '@/core/dates/dateTexts'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import { user } from '@/core/session/user'
import { path } from '@/lib/path'
import { readEach } from '@/lib/wire'
import type { WorkGroupRecord } from '../works/workRecords'
import { toWorkGroup, type WireWorkGroup } from '../works/workWire'

export interface StatusFilter {
  workStatus: WorkStatus
  routineID: number
}

export interface WorkListQuery {
  day: number
  zubID: number
  /** When all zubs are shown: their IDs, the selected one included. */
  otherZubs?: number[]
  orderBy: string
  filter?: StatusFilter
}

export async function getAllocatedWork({ day, filter, ...rest }: WorkListQuery): Promise<WorkGroupRecord[]> {
  const answer = await ajax<{ workList?: WireWorkGroup[] }>('housekeeping/allocatedWork/getByUser').post({
    ...rest,
    userID: user.get().ID,
    day: getDateTextFromSeconds(day),
    filterStatus: filter?.workStatus ?? null,
    routineID: filter?.routineID,
    basicSettingsType: 'housekeeping',
  })
  return readEach(ensureSuccess(answer).workList, toWorkGroup)
}

/** Answers for all of the member's zubs. */
export async function getMyPpmWork({ day, filter }: WorkListQuery): Promise<WorkGroupRecord[]> {
  const params = { day: getDateTextFromSeconds(day), statusFilter: filter?.workStatus ?? 'open' }
  const answer = await ajax<{ workGroups?: WireWorkGroup[] }>('ppm/workGroups/mine', { params }).get()
  return readEach(ensureSuccess(answer).workGroups, toWorkGroup)
}

export async function acceptWork(workID: number): Promise<void> {
  ensureNotRefused(await ajax(path`housekeeping/workGroups/${workID}/accept`).post())
}
