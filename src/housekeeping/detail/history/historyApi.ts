/*
 * Reads the history of a work and exports it as a spreadsheet. `historyExport` does not check its
 * range, so `rangeErrors` has to be asked beforehand.
 */
import { getDateTextFromSeconds } from '@/core/dates/dateTexts'
import { spreadsheetFile } from '@/core/files/spreadsheetFile'
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { readEach, toNumber, type WireNumber } from '@/lib/wire'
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

export async function getHistory({ ID: workID, date }: WorkGroupRecord) {
  const answer = await ajax<{ historyData?: WireHistoryEntry[] }>('housekeeping/history').post({
    workID,
    date,
  })
  // The other fields are passed on as they came; only time and user become numbers.
  return readEach(ensureHolds(answer, 'historyData').historyData, (entry) => ({
    ...entry,
    createTime: toNumber(entry.createTime),
    userID: toNumber(entry.userID),
  }))
}

/** A range is complete and in order, or it is left out. */
export function rangeErrors(start: number | null, end: number | null): { start: boolean; end: boolean } {
  if (start && end) return { start: start > end, end: start > end }
  // With one end given, the other is marked: only an end of 5 marks the start. A 0 counts as not
  // given.
  return { start: Boolean(end), end: Boolean(start) }
}

export async function historyExport(
  work: Pick<WorkGroupRecord, 'ID' | 'date'>,
  start: number | null,
  end: number | null,
) {
  // Without a start the export begins at the date of the work, and without an end it sends an
  // empty text.
  const answer = await ajax('housekeeping/historyExport').post({
    workID: work.ID,
    startDate: start ? getDateTextFromSeconds(start) : work.date,
    endDate: end ? getDateTextFromSeconds(end) : '',
  })
  return spreadsheetFile('Room History Report', answer)
}
