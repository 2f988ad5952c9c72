import { getDateTextFromSeconds } from '@/core/dates/dateTexts'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused, RefusedError } from '@/core/http/answers'
import { base64ToBlob } from '@/lib/base64ToBlob'
import { isRecord, toList, toNumber, type WireNumber } from '@/lib/wire'
import type { WorkGroupRecord } from '../../works/workRecords'

export interface WireHistoryEntry {
  /** Such as "Room status" or "Reservation". */
  historyType: string
  text?: string
  createTime: WireNumber
  userID?: WireNumber | null
  userType?: string
  userNameValue?: string
}

const FILE_NAME = 'Room History Report'
const SPREADSHEET = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

export async function getHistory({ ID: workID, date }: WorkGroupRecord) {
  const answer = await ajax<{ historyData?: WireHistoryEntry[] }>('housekeeping/history').post({
    workID,
    date,
  })
  return toList(ensureNotRefused(answer).historyData).map((entry) => ({
    ...entry,
    createTime: toNumber(entry.createTime),
    userID: toNumber(entry.userID),
  }))
}

/** A range is complete and in order, or it is left out. */
export function rangeErrors(start: number | null, end: number | null): { start: boolean; end: boolean } {
  if (start && end) return { start: start > end, end: start > end }
  return { start: Boolean(end), end: Boolean(start) }
}

export async function historyExport(
  work: Pick<WorkGroupRecord, 'ID' | 'date'>,
  start: number | null,
  end: number | null,
) {
  const answer = await ajax('housekeeping/historyExport').post({
    workID: work.ID,
    startDate: start ? getDateTextFromSeconds(start) : work.date,
    endDate: end ? getDateTextFromSeconds(end) : '',
  })
  if (isRecord(answer) && typeof answer.csv === 'string')
    return { name: `${FILE_NAME}.csv`, bytes: new Blob(['\uFEFF', answer.csv], { type: 'text/csv' }) }
  if (typeof answer !== 'string' || !answer) throw new RefusedError(answer)
  return { name: `${FILE_NAME}.xlsx`, bytes: base64ToBlob(answer, SPREADSHEET) }
}
