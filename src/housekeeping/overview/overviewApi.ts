import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { getDateTextFromSeconds } from '@/core/dates/dateTexts'
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { readEach, toList, toNumber, type WireNumber } from '@/lib/wire'
import type { WorkGroupRecord, WorkUnitRecord } from '../works/workRecords'
import { toWorkGroup, toWorkUnit, type WireWorkGroup, type WireWorkUnit } from '../works/workWire'
import { toWorkTime, type WireWorkTime, type WorkTimeRecord } from '../workTime/workTimeApi'

export interface WorkDay {
  workSections: { ID: number; name: string }[]
  workList: WorkGroupRecord[]
  workUnits: WorkUnitRecord[]
}

/** Nothing comes from a cache: the units carry the rooms' present statuses. */
export async function getWorkDay(
  day: number,
  zubID: number,
  basicSettingsType: BasicSettingsType,
): Promise<WorkDay> {
  const [{ workSections }, { workList }, { workUnits }] = await Promise.all([
    ajax<{ workSections?: { ID: WireNumber; name: string }[] }>('housekeeping/workSections.json')
      .post({ zubID })
      .then((answer) => ensureHolds(answer, 'workSections')),
    ajax<{ workList?: (WireWorkGroup | null)[] }>('housekeeping/works.json')
      .post({ day: getDateTextFromSeconds(day), zubID, basicSettingsType })
      .then((answer) => ensureHolds(answer, 'workList')),
    ajax<{ workUnits?: WireWorkUnit[] }>('work-units', { params: { zubID } })
      .get()
      .then((answer) => ensureHolds(answer, 'workUnits')),
  ])
  return {
    workSections: readEach(workSections, ({ ID, name }) => ({ ID: toNumber(ID), name })),
    workList: readEach(
      toList(workList).flatMap((work) => (work?.ID ? work : [])),
      toWorkGroup,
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
  const answer = await ajax<{ result?: Record<string, WireWorkTime[]> }>('workTime/workTimeAll.json').post({
    startTime: date,
    endTime: date,
    zubID,
    users,
    onlyOpenWorkTime: false,
    sort: 'startTime_ASC',
  })
  return Object.entries(ensureHolds(answer, 'result').result ?? {}).flatMap(([userID, times]) =>
    readEach(times, (time) => toWorkTime({ userID, ...time })),
  )
}
