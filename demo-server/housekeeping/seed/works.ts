import type { SettingCondition, WorkStatus } from '@/common/housekeeping/status/statuses'
import type { PpmTaskRecord } from '@/housekeeping/works/workRecords'
import { dayFromToday, HOUR, now } from '../../clock'
import { membersOfZub } from '../../hotel/hotel'
import { GROUP, USER, ZUB } from '../../hotel/ids'
import { PLACE, roomID } from '../../reference/locations'
import type { Demo } from '../../state'
import type { DemoUnit, DemoWork, Housekeeping } from '../model'
import { addWork, changeStatus, type RequestedStatus } from '../stateMachine'
import { LABEL, labelID, ROUTINE, routineID } from './setup'
import { ASSET, unitIDOfAsset, unitIDOfLocation } from './units'

interface Stay {
  conditions: SettingCondition[]
  /** How far today's work has come. */
  reached?: 'inspected' | 'cleaned' | 'rework' | 'in_progress'
  status?: WorkStatus
  labels?: number[]
  text?: string
  guestNotes?: string
}

const turnover: SettingCondition[] = ['checkout', 'checkin']

/** The rooms of a floor, by their last two digits. */
const STAYS: Stay[] = [
  { conditions: turnover, reached: 'inspected' },
  { conditions: ['stay'], reached: 'cleaned' },
  { conditions: ['checkout'], reached: 'rework' },
  { conditions: turnover, labels: [LABEL.early, LABEL.cot], text: 'Cot next to the window, please' },
  { conditions: ['stay'], reached: 'in_progress', labels: [LABEL.linen] },
  { conditions: ['stay'], status: 'delay' },
  { conditions: ['stay'], labels: [LABEL.vip], guestNotes: 'Allergic to feathers' },
  { conditions: ['checkout'], status: 'waiting', labels: [LABEL.late] },
  { conditions: turnover, labels: [LABEL.rush] },
  { conditions: ['stay'] },
  { conditions: ['checkout'] },
  { conditions: ['stay'], labels: [LABEL.linen] },
]

const FLAGS = {
  checkin: { work: 'hasArrival', room: 'has_arrival' },
  stay: { work: 'hasStayover', room: 'has_stayover' },
  checkout: { work: 'hasDeparture', room: 'has_departure' },
}

const guestFlags = ({ conditions }: Stay, kind: 'work' | 'room') =>
  conditions.flatMap((condition) => (condition === 'commonArea' ? [] : FLAGS[condition][kind]))

function stayOf(unit: DemoUnit, daysFromToday: number): Stay {
  const stay = unit.roomType === 'room' && STAYS.at(((unit.objID % 100) - 1 + daysFromToday) % STAYS.length)
  if (!stay) return { conditions: ['commonArea'], reached: daysFromToday < 0 ? 'inspected' : undefined }
  if (daysFromToday === 0) return stay
  return { ...stay, status: undefined, reached: daysFromToday < 0 ? 'inspected' : undefined }
}

/** An attendant for each floor. The second floor of the city hotel is that of the attendant with a login. */
function attendantOf(demo: Demo, unit: DemoUnit): number {
  if (unit.roomType !== 'room') return 0
  const floor = Math.floor((unit.objID % 1000) / 100)
  if (unit.zubID === ZUB.city && floor === 2) return USER.attendant
  const others = membersOfZub(demo, unit.zubID).filter(
    ({ ID, role }) => role === 'attendant' && ID !== USER.attendant,
  )
  // The last suites and bungalows are there for anybody to take.
  const isLeftOver = unit.superSettingGroupID % 10 === 2 && unit.objID % 100 > 4
  return isLeftOver ? 0 : (others[floor % others.length]?.ID ?? 0)
}

/** The time at a share of the shift so far. Today's changes must lie in the past, however early it is. */
function clockOf(day: number): (share: number) => number {
  const end = Math.min(now() - 60, day + 15 * HOUR)
  const start = Math.max(day, end - (day < dayFromToday(0) ? 7 : 3) * HOUR)
  return (share) => Math.round(start + Math.max(0, end - start) * share)
}

function routineOf(state: Housekeeping, zubID: number, routine: number) {
  return state.routines.find(({ ID }) => ID === routineID(zubID, routine))
}

function seedCleaning(demo: Demo, state: Housekeeping, unit: DemoUnit, daysFromToday: number): void {
  const routine = routineOf(state, unit.zubID, ROUTINE.cleaning)
  if (!routine || unit.type === 'asset' || unit.housekeepingStatus === 'out_of_order') return
  const userID = attendantOf(demo, unit)
  const planned = stayOf(unit, daysFromToday)
  const stay = userID || daysFromToday < 0 ? planned : { ...planned, reached: undefined, status: undefined }
  const { conditions, labels = [], text, guestNotes, status } = stay
  const isDnd = status === 'delay'
  const day = dayFromToday(daysFromToday)

  if (daysFromToday === 0 && unit.roomType === 'room') {
    const isOccupied = conditions.includes('stay') || status === 'waiting'
    unit.frontOfficeStatus = isOccupied ? 'occupied' : 'vacant'
    unit.roomStatus = [...guestFlags(stay, 'room'), isOccupied && 'occupied', isDnd && 'dnd']
      .filter(Boolean)
      .join()
  }

  const cleaning = addWork(state, {
    day,
    routine,
    unit,
    userID,
    workStatus: status ?? 'open',
    flags: [...guestFlags(stay, 'work'), ...(isDnd ? ['isDND'] : [])],
    credits: conditions.includes('checkout') ? 30 : 15,
    entries: conditions.map((condition, index) => {
      const isLast = index === conditions.length - 1
      const ID = (state.works.length + 1) * 10 + index
      return {
        condition,
        labelIDs: isLast ? labels.map((label) => labelID(unit.zubID, label)) : [],
        reservation:
          condition === 'commonArea'
            ? undefined
            : { ID, custom: isLast ? { text, guestNotes } : {}, notes: [] },
      }
    }),
  })
  const inspectionRoutine = state.routines.find(({ ID }) => ID === routine.followUpID)
  const inspection =
    inspectionRoutine && unit.roomType === 'room'
      ? addWork(state, {
          ...cleaning,
          routine: inspectionRoutine,
          userID: userID === USER.attendant ? USER.manager : USER.supervisor,
          workStatus: 'waiting',
          previous: cleaning,
          credits: 5,
          entries: cleaning.entries.map((entry) => ({ ...entry, labelIDs: [] })),
        })
      : undefined

  if (!stay.reached) return
  const at = clockOf(day)
  const slots = daysFromToday < 0 ? 13 : 5
  const slot = Math.min(((unit.objID % 100) - 1) % 12, slots - 1)
  const step = (
    work: DemoWork | undefined,
    to: RequestedStatus,
    share: number,
    by = work,
    result?: string,
  ) => {
    const change = { userID: by?.userID || USER.supervisor, createTime: at((slot + share) / slots), result }
    if (work) changeStatus(state, work, to, change)
  }
  step(cleaning, 'in_progress', 0.1)
  if (stay.reached === 'in_progress') return
  step(cleaning, 'done', 0.9)
  if (stay.reached === 'rework' && inspection)
    step(cleaning, 'rework', 1.2, inspection, 'Hair in the shower tray')
  if (stay.reached !== 'inspected') return
  step(inspection, 'in_progress', 1)
  step(inspection, 'done', 1.2)
}

function seedMaintenance(state: Housekeeping, daysFromToday: number): void {
  const team = { ID: GROUP.maintenance, name: 'Maintenance', meta: {} }
  const task = (ID: number, name: string, taskFor: string, roomType: number): PpmTaskRecord => ({
    ID,
    name,
    taskFor,
    superSettingGroupID: ZUB.city * 10 + roomType,
    recipients: [team],
  })
  const filters = task(1, 'Change air filter', 'guestRooms', 1)
  const room = (number: number) => unitIDOfLocation(roomID(ZUB.city, number + daysFromToday * 100))
  const jobs: [PpmTaskRecord, unitID: number, userID: number][] = [
    [filters, room(201), USER.technician],
    [filters, room(202), USER.technician],
    [filters, room(203), 0],
    [task(2, 'Check pressure and valves', 'assets', 4), unitIDOfAsset(ASSET.boiler), USER.technician],
    [task(3, 'Test emergency call', 'assets', 4), unitIDOfAsset(ASSET.lift), 0],
    [task(4, 'Service treadmills', 'commonAreas', 3), unitIDOfLocation(PLACE.gym), 0],
  ]
  const day = dayFromToday(daysFromToday)
  const routine = routineOf(state, ZUB.city, ROUTINE.ppm)

  jobs.slice(0, daysFromToday === 0 ? undefined : 3).forEach(([task, unitID, userID], index) => {
    const unit = state.units.find(({ ID }) => ID === unitID)
    if (!routine || !unit) return
    const labelIDs = unitID === unitIDOfAsset(ASSET.lift) ? [labelID(ZUB.city, LABEL.urgent)] : []
    const entries = [{ condition: 'commonArea' as const, labelIDs }]
    const work = addWork(state, { day, routine, unit, userID, task, entries, credits: 20 })
    if (daysFromToday >= 0) return
    const by = (share: number) => ({ userID: USER.technician, createTime: clockOf(day)((index + share) / 4) })
    changeStatus(state, work, 'in_progress', by(0))
    changeStatus(state, work, 'done', by(0.6))
  })
}

/** Yesterday is finished, today is under way and tomorrow is planned. */
export function seedWorks(demo: Demo, state: Housekeeping): void {
  for (const daysFromToday of [0, -1, 1]) {
    for (const unit of state.units) seedCleaning(demo, state, unit, daysFromToday)
    seedMaintenance(state, daysFromToday)
  }

  const cleaners = new Set(
    state.works.filter(({ routine }) => routine.type === 'housekeeping').map(({ userID }) => userID),
  )
  const yesterday = clockOf(dayFromToday(-1))
  for (const userID of [...cleaners].filter(Boolean)) {
    state.workTimes.push(
      { userID, type: 'work', startTime: yesterday(0), endTime: yesterday(1) },
      { userID, type: 'pause', startTime: yesterday(0.455), endTime: yesterday(0.47) },
      { userID, type: 'work', startTime: clockOf(dayFromToday(0))(0), endTime: null },
    )
  }
}
