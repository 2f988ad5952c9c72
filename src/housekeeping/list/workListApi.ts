import type { WorkStatus } from '@/common/housekeeping/status/statuses'
import { getDateTextFromSeconds } from '@/core/dates/dateTexts'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import { user } from '@/core/session/user'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { path } from '@/lib/path'
import { readEach } from '@/lib/wire'
import { allUpToDate } from '@/shell/items/itemChanges'
import type { WorkGroupRecord } from '../works/workRecords'
import { toWorkGroup, type WireWorkGroup } from '../works/workWire'

export interface StatusFilter {
  workStatus: WorkStatus
  /** Where no other status is looked for. */
  routineID?: number
}

export interface WorkListQuery {
  day: number
  zubID: number
  /** When all zubs are shown: their IDs, the selected one included. */
  otherZubs?: number[]
  orderBy: string
  /** The answer may hold others. */
  status?: StatusFilter
}

/** The phone keeps the work that was read last, so that of one day. */
export function getAllocatedWork({
  day,
  status,
  ...rest
}: WorkListQuery): UpdatingPromise<WorkGroupRecord[]> {
  const url = 'housekeeping/allocatedWork/getByUser'
  // The server can be asked for one status of one routine, or for all.
  const filter = status?.routineID ? status : undefined
  const body = {
    ...rest,
    userID: user.get().ID,
    day: getDateTextFromSeconds(day),
    filterStatus: filter?.workStatus ?? null,
    routineID: filter?.routineID,
    basicSettingsType: 'housekeeping',
  }
  const place = { name: url, of: JSON.stringify(body) }
  const answers = ajax<{ workList?: WireWorkGroup[] }>(url, { place }).postc(body)
  return answers.map((answer) =>
    allUpToDate(
      readEach(ensureSuccess(answer).workList, (work) => toWorkGroup(work)),
      answers.askedAt(),
    ),
  )
}

/** Answers for all of the member's zubs. */
export function getMyPpmWork({ day, status }: WorkListQuery): UpdatingPromise<WorkGroupRecord[]> {
  const url = 'ppm/workGroups/mine'
  const params = { day: getDateTextFromSeconds(day), statusFilter: status?.workStatus ?? 'open' }
  const place = { name: url, of: JSON.stringify(params) }
  const answers = ajax<{ workGroups?: WireWorkGroup[] }>(url, { params, place }).getc()
  return answers.map((answer) =>
    allUpToDate(
      readEach(ensureSuccess(answer).workGroups, (work) => toWorkGroup(work, 'ppm')),
      answers.askedAt(),
    ),
  )
}

export async function acceptWork(workID: number): Promise<void> {
  ensureNotRefused(await ajax(path`housekeeping/workGroups/${workID}/accept`).post())
}
