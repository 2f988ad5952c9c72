/*
 * Reads what the overview shows of one day in one zub: sections, works and units together, and the
 * work times of given users on their own. The answers for a day are cached in their wire form, and
 * `toWorkDay` converts them after they come out of the cache. The works then pass through
 * `allUpToDate` along with the time their answer was asked for.
 */
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { getDateTextFromSeconds } from '@/core/dates/dateTexts'
import { ajax, cachedRead } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { readEach, toList, toNumber, type WireNumber } from '@/lib/wire'
import { allUpToDate } from '@/shell/items/itemChanges'
import type { WorkGroupRecord, WorkUnitRecord } from '../works/workRecords'
import { toWorkGroup, toWorkUnit, type WireWorkGroup, type WireWorkUnit } from '../works/workWire'
import { toWorkTime, type WireWorkTime, type WorkTimeRecord } from '../workTime/workTimeApi'

export interface WorkDay {
  workSections: { ID: number; name: string }[]
  workList: WorkGroupRecord[]
  workUnits: WorkUnitRecord[]
}

/**
 * Each field is optional because an answer may lack it, so `readWorkDay` passes every answer
 * through `ensureHolds` first.
 */
interface WorkDayAnswers {
  workSections?: { ID: WireNumber; name: string }[]
  workList?: (WireWorkGroup | null)[]
  workUnits?: WireWorkUnit[]
}

/** The phone keeps the day that was read last. */
export function getWorkDay(
  day: number,
  zubID: number,
  basicSettingsType: BasicSettingsType,
): UpdatingPromise<WorkDay> {
  // The variant is part of the name, so housekeeping and maintenance do not overwrite each other's
  // day. Zub 12 and day 1700000000 give "12/1700000000".
  const place = { name: `housekeeping/overview/${basicSettingsType}`, of: `${zubID}/${day}` }
  const answers = cachedRead(place, () => readWorkDay(day, zubID, basicSettingsType))
  return answers.map((answer) => {
    const workDay = toWorkDay(answer, basicSettingsType)
    // `askedAt` is called within the callback, so the time is read anew for each answer that is
    // mapped.
    return { ...workDay, workList: allUpToDate(workDay.workList, answers.askedAt()) }
  })
}

async function readWorkDay(
  day: number,
  zubID: number,
  basicSettingsType: BasicSettingsType,
): Promise<WorkDayAnswers> {
  // The three requests run side by side, and if one fails the whole day fails, so a day with a
  // part missing is never returned. Only the works depend on the day and the variant; sections and
  // units are those of the zub.
  const [{ workSections }, { workList }, { workUnits }] = await Promise.all([
    ajax<Pick<WorkDayAnswers, 'workSections'>>('housekeeping/workSections.json')
      .post({ zubID })
      .then((answer) => ensureHolds(answer, 'workSections')),
    ajax<Pick<WorkDayAnswers, 'workList'>>('housekeeping/works.json')
      .post({ day: getDateTextFromSeconds(day), zubID, basicSettingsType })
      .then((answer) => ensureHolds(answer, 'workList')),
    ajax<Pick<WorkDayAnswers, 'workUnits'>>('work-units', { params: { zubID } })
      .get()
      .then((answer) => ensureHolds(answer, 'workUnits')),
  ])
  return { workSections, workList, workUnits }
}

/**
 * Null entries and works without an ID are dropped before the conversion, so `toWorkGroup` can
 * rely on a record: `[null, { ID: 5 }]` leaves one work.
 */
function toWorkDay({ workSections, workList, workUnits }: WorkDayAnswers, type: BasicSettingsType): WorkDay {
  return {
    workSections: readEach(workSections, ({ ID, name }) => ({ ID: toNumber(ID), name })),
    workList: readEach(
      toList(workList).flatMap((work) => (work?.ID ? work : [])),
      (work) => toWorkGroup(work, type),
    ),
    workUnits: readEach(workUnits, toWorkUnit),
  }
}

export async function getAllWorkTimes(
  day: number,
  zubID: number,
  users: number[],
): Promise<WorkTimeRecord[]> {
  const date = getDateTextFromSeconds(day)
  // Start and end are the same date, which limits the answer to one day. Times that have already
  // ended are wanted too, hence `onlyOpenWorkTime: false`.
  const answer = await ajax<{ result?: Record<string, WireWorkTime[]> }>('workTime/workTimeAll.json').post({
    startTime: date,
    endTime: date,
    zubID,
    users,
    onlyOpenWorkTime: false,
    sort: 'startTime_ASC',
  })
  // The answer groups the times by user, so the key is copied into each time as its `userID`; one
  // that the time brings itself would win, being spread later. The order by start time holds
  // within a user, not across the whole list.
  return Object.entries(ensureHolds(answer, 'result').result ?? {}).flatMap(([userID, times]) =>
    readEach(times, (time) => toWorkTime({ userID, ...time })),
  )
}
