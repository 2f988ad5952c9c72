/*
 * Fills the works and work times of the state for three days. For each day it first plans
 * cleanings, inspections and maintenance, then takes the works of one member at a time and plays
 * their status changes with times from a computed shift. Routines and units have to be in the
 * state before this runs, because both are looked up there. It changes the state it is given,
 * including the front office and room status of units, and returns nothing.
 */
import type { PpmTaskRecord } from '@/housekeeping/works/workRecords'
import { dayFromToday, HOUR, now } from '../../clock'
import { membersOfZub } from '../../hotel/hotel'
import { GROUP, USER, ZUB } from '../../hotel/ids'
import type { Role } from '../../hotel/rights'
import { PLACE, roomID } from '../../reference/locations'
import type { Demo } from '../../state'
import type { DemoUnit, DemoWork, Housekeeping } from '../model'
import { addWork, changeStatus, followUpOf } from '../stateMachine'
import { LABEL, labelID, ROUTINE, routineID } from './setup'
import { shiftOf } from './shift'
import { stayOf, type Stay } from './stays'
import { ASSET, unitIDOfAsset, unitIDOfLocation } from './units'

const FLAGS = {
  checkin: { work: 'hasArrival', room: 'has_arrival' },
  stay: { work: 'hasStayover', room: 'has_stayover' },
  checkout: { work: 'hasDeparture', room: 'has_departure' },
}

/**
 * One flag for each condition, in the same order, spelled for the work or for the room. A change
 * of guests gives hasDeparture and hasArrival; a common area gives none.
 */
const guestFlags = ({ conditions }: Stay, kind: 'work' | 'room') =>
  conditions.flatMap((condition) => (condition === 'commonArea' ? [] : FLAGS[condition][kind]))

const floorOf = ({ objID }: DemoUnit) => Math.floor((objID % 1000) / 100)

/**
 * Members with a login are left out here, since their work is assigned to them by name. The result
 * may be empty, so callers need a fallback.
 */
function membersAs(demo: Demo, role: Role, zubID: number): number[] {
  const withLogin: number[] = Object.values(USER)
  return membersOfZub(demo, zubID)
    .filter((member) => member.role === role && !withLogin.includes(member.ID))
    .map(({ ID }) => ID)
}

/** An attendant for each floor. The second floor of the city hotel is that of the attendant with a login. */
function attendantOf(demo: Demo, unit: DemoUnit, daysFromToday: number): number {
  // The second floor is settled before the question whether the work is for anybody, so the
  // attendant with a login has work there on each day.
  const floor = floorOf(unit)
  if (unit.zubID === ZUB.city && floor === 2) return USER.attendant
  // The common areas and the last suites and bungalows are there for anybody to take.
  const isForAnybody =
    unit.roomType !== 'room' || (unit.superSettingGroupID % 10 === 2 && unit.objID % 100 > 4)
  // Room 404 of the city hotel is assigned, while 405 is free to take. On past days such work
  // still gets an attendant, because finished work needs somebody who did it.
  if (isForAnybody && daysFromToday >= 0) return 0
  const others = membersAs(demo, 'attendant', unit.zubID)
  // Floors share attendants when there are fewer of them: with two, floors 1 and 3 both get index
  // 1. With none the index is NaN, which finds nothing and gives 0, nobody.
  return others[floor % others.length] ?? 0
}

/** The head of housekeeping sees to the lower floors, and the manager to the suites. */
function inspectorOf(demo: Demo, unit: DemoUnit): number {
  if (floorOf(unit) === 4) return USER.manager
  // Where the zub has no other supervisor, the default takes the third floor as well.
  const [floorSupervisor = USER.supervisor] = membersAs(demo, 'supervisor', unit.zubID)
  return floorOf(unit) === 3 ? floorSupervisor : USER.supervisor
}

/**
 * Undefined when the zub has no such routine; the callers then plan nothing.
 */
function routineOf(state: Housekeeping, zubID: number, routine: number) {
  return state.routines.find(({ ID }) => ID === routineID(zubID, routine))
}

/** A work, and how far it has come. */
interface Planned {
  /**
   * Created with its planned status. How far it has come is kept beside it until the changes are
   * played through.
   */
  work: DemoWork
  reached: Stay['reached']
}

function planCleaning(demo: Demo, state: Housekeeping, unit: DemoUnit, daysFromToday: number): Planned[] {
  const routine = routineOf(state, unit.zubID, ROUTINE.cleaning)
  // Assets have maintenance only. A room that is out of order gets neither a cleaning nor an
  // inspection on any of the days.
  if (!routine || unit.type === 'asset' || unit.housekeepingStatus === 'out_of_order') return []
  const stay = stayOf(unit, daysFromToday)
  const { conditions, labels = [], text, guestNotes, status, reached } = stay
  const isDnd = status === 'delay'

  // A unit has just one current status, so only today's stay may write it; the other days would
  // overwrite it. A guest who should have left but has not still occupies the room.
  if (daysFromToday === 0 && unit.roomType === 'room') {
    const isOccupied = conditions.includes('stay') || status === 'waiting'
    unit.frontOfficeStatus = isOccupied ? 'occupied' : 'vacant'
    // Joined with commas. A stay that must not be disturbed gives 'has_stayover,occupied,dnd'.
    unit.roomStatus = [...guestFlags(stay, 'room'), isOccupied && 'occupied', isDnd && 'dnd']
      .filter(Boolean)
      .join()
  }

  const cleaning = addWork(state, {
    day: dayFromToday(daysFromToday),
    routine,
    unit,
    userID: attendantOf(demo, unit, daysFromToday),
    workStatus: status ?? 'open',
    flags: [...guestFlags(stay, 'work'), ...(isDnd ? ['isDND'] : [])],
    credits: conditions.includes('checkout') ? 30 : 15,
    entries: conditions.map((condition, index) => {
      const isLast = index === conditions.length - 1
      // Taken before the work is added. With four works in the state, the entries of the next get
      // 50 and 51, so a work has ten numbers to itself.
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
  // Where the cleaning's followUpID is 0, nothing is found and the cleaning stands alone. The
  // inspection waits, takes over the cleaning's day and unit, and gets copied entries without
  // labels, so the cleaning keeps its own.
  const inspectionRoutine = state.routines.find(({ ID }) => ID === routine.followUpID)
  if (inspectionRoutine && unit.roomType === 'room')
    addWork(state, {
      ...cleaning,
      routine: inspectionRoutine,
      userID: inspectorOf(demo, unit),
      workStatus: 'waiting',
      previous: cleaning,
      credits: 5,
      entries: cleaning.entries.map((entry) => ({ ...entry, labelIDs: [] })),
    })
  // The inspection is not returned, as it is not to be played through as work of its own. It is
  // reached through its cleaning.
  return [{ work: cleaning, reached }]
}

/** What a member has done of their works of a day, and whoever inspects them. */
function workThrough(state: Housekeeping, userID: number, planned: Planned[], daysFromToday: number): void {
  // Works not yet begun keep their planned status. A member who has begun none gets no work time
  // for the day.
  const begun = planned.filter(({ reached }) => reached)
  if (!begun.length) return
  const works = begun.map(({ work }) => work)
  // The spans come back in the order of the works passed in, so the index below has to run over
  // the same filtered list.
  const shift = shiftOf(works, daysFromToday)
  const { from, until, pause } = shift
  // A null end means that the member is still at work, which is so for today.
  state.workTimes.push({ userID, type: 'work', startTime: from, endTime: daysFromToday < 0 ? until : null })
  if (pause) state.workTimes.push({ userID, type: 'pause', startTime: pause.from, endTime: pause.until })

  begun.forEach(({ work, reached }, index) => {
    const span = shift.spans[index] ?? shift
    // The changes of a work are made in the order of their times: begun, perhaps paused and
    // resumed, then done, and after that the inspection.
    changeStatus(state, work, 'in_progress', { userID, createTime: span.from })
    // Nobody is in two rooms at once.
    if (reached === 'in_progress' && work === works.at(-1)) return
    // Now and then a guest comes back for a moment.
    if (index === 1) {
      // Turns a share of the span into a time. For a span from 1000 to 2000, the pause at 0.3
      // falls on 1300 and the return at 0.6 on 1600.
      const at = (share: number) => ({
        userID,
        createTime: Math.round(span.from + (span.until - span.from) * share),
      })
      changeStatus(state, work, 'paused', at(0.3))
      changeStatus(state, work, 'in_progress', at(0.6))
    }
    changeStatus(state, work, 'done', { userID, createTime: span.until })

    const inspection = followUpOf(state, work)
    // Without an inspection, or when the room has only been cleaned, the story ends here and an
    // existing inspection keeps waiting.
    if (!inspection || (reached !== 'inspected' && reached !== 'rework')) return
    // At most twenty minutes, and less if the room was finished more recently, so that no
    // inspection lies in the future. Ten minutes after cleaning, the wait is 600 seconds: the
    // inspection starts 360 seconds after the cleaning and ends at 480.
    const wait = Math.min(now() - span.until, HOUR / 3)
    const at = (share: number) => ({
      userID: inspection.userID,
      createTime: Math.round(span.until + wait * share),
    })
    // The cleaning itself is sent back, in the name of the inspector. The inspection is not begun.
    if (reached === 'rework') {
      changeStatus(state, work, 'rework', { ...at(0.8), result: 'Hair in the shower tray' })
      return
    }
    changeStatus(state, inspection, 'in_progress', at(0.6))
    changeStatus(state, inspection, 'done', at(0.8))
  })
}

function planMaintenance(state: Housekeeping, daysFromToday: number): Planned[] {
  const team = { ID: GROUP.maintenance, name: 'Maintenance', meta: {} }
  const task = (ID: number, name: string, taskFor: string, roomType: number): PpmTaskRecord => ({
    ID,
    name,
    taskFor,
    superSettingGroupID: ZUB.city * 10 + roomType,
    recipients: [team],
  })
  const filters = task(1, 'Change air filter', 'guestRooms', 1)
  // Moves one floor for each day: 201 means room 101 yesterday, 201 today and 301 tomorrow.
  const room = (number: number) => unitIDOfLocation(roomID(ZUB.city, number + daysFromToday * 100))
  // A userID of 0 leaves the job to anybody.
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

  // Today has all the jobs; the other days have only the first three, the air filters. Reordering
  // the list would change what is planned for those days.
  return jobs.slice(0, daysFromToday === 0 ? undefined : 3).flatMap(([task, unitID, assignedID]) => {
    const unit = state.units.find(({ ID }) => ID === unitID)
    if (!routine || !unit) return []
    // Yesterday's jobs are finished, so even the one that is nobody's today needs a technician
    // there.
    const userID = daysFromToday < 0 ? USER.technician : assignedID
    const labelIDs = unitID === unitIDOfAsset(ASSET.lift) ? [labelID(ZUB.city, LABEL.urgent)] : []
    const entries = [{ condition: 'commonArea' as const, labelIDs }]
    const work = addWork(state, { day, routine, unit, userID, task, entries, credits: 20 })
    // Maintenance has no follow-up, so 'cleaned' simply plays it through to done.
    return [{ work, reached: daysFromToday < 0 ? 'cleaned' : undefined }]
  })
}

/** Yesterday is finished, today is under way and tomorrow is planned. */
export function seedWorks(demo: Demo, state: Housekeeping): void {
  // Playing works through records time only for those who do them, not for inspectors, so the
  // supervisor's shift is added here. At two in the morning, three hours back would be yesterday,
  // so the shift then starts with the day.
  state.workTimes.push({
    userID: USER.supervisor,
    type: 'work',
    startTime: Math.max(dayFromToday(0), now() - 3 * HOUR),
    endTime: null,
  })
  for (const daysFromToday of [0, -1, 1]) {
    const planned = [
      ...state.units.flatMap((unit) => planCleaning(demo, state, unit, daysFromToday)),
      ...planMaintenance(state, daysFromToday),
    ]
    // Leaves the whole function, which is why tomorrow has to be the last of the days.
    if (daysFromToday > 0) return
    // Takes each member once. Works of nobody share the userID 0 and are skipped below.
    for (const userID of new Set(planned.map(({ work }) => work.userID))) {
      const own = planned.filter(({ work }) => work.userID === userID)
      if (userID) workThrough(state, userID, own, daysFromToday)
    }
  }
}
