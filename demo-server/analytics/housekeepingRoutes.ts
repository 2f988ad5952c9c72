/*
 * Answers three statistic requests about housekeeping from the demo's current state. Two of them
 * count afresh on each request: works by their status, and rooms by theirs, both split into
 * occupied and vacant. The third adds up working time by day, week, month or year, and takes its
 * daily figures from sumsOf instead of from single works.
 */
import type { Api } from '../api'
import { dayFromToday } from '../clock'
import type { DemoUnit, DemoWork } from '../housekeeping/model'
import { housekeepingOf } from '../housekeeping/state'
import { DAYS, sumsOf } from './sums/daySums'
import { PERIOD_NAMES } from './taskStatisticRoutes'

const isOccupied = (unit: DemoUnit) => unit.frontOfficeStatus === 'occupied'

/** The states of rooms and of their work, as they are at the moment of the request. */
export function housekeepingStatisticRoutes(api: Api): void {
  const { demo } = api

  api.post('housekeeping/work/statistics', ({ body }) => {
    // A request without a userID falls back to the work's own, which equals itself, so the works
    // of all members pass.
    const works = housekeepingOf(demo).works.filter(
      ({ day, routine, userID }) =>
        day === body.number('day') &&
        routine.type === body.text('routineType') &&
        routine.zubID === body.number('zubID') &&
        userID === body.number('userID', userID),
    )
    const count = (list: DemoWork[], occupied: boolean) =>
      String(list.filter(({ unit }) => isOccupied(unit) === occupied).length)
    // Only statuses that occur among the works get a row, in the order of their first appearance.
    // Without works the result is an empty list.
    const result = [...new Set(works.map(({ workStatus }) => workStatus))].map((workStatus) => {
      const ofStatus = works.filter((work) => work.workStatus === workStatus)
      const [assigned, unassigned] = [
        ofStatus.filter(({ userID }) => userID),
        ofStatus.filter(({ userID }) => !userID),
      ]
      return {
        workStatus,
        vacant: count(assigned, false),
        occupied: count(assigned, true),
        unassigned_vacant: count(unassigned, false),
        unassigned_occupied: count(unassigned, true),
      }
    })
    return { success: true, result }
  })

  api.get('work-units/housekeeping-statistics', ({ query }) => {
    // The overall count covers these rooms whatever their status. With five dirty rooms, two of
    // them occupied, the answer has occupied_statusCount_dirty 2 and vacant_statusCount_dirty 3.
    const rooms = housekeepingOf(demo).units.filter(
      ({ zubID, roomType }) => zubID === query.number('zubID') && roomType === 'room',
    )
    const closed = (status: string) => rooms.filter((unit) => unit.housekeepingStatus === status)
    const counts = ['dirty', 'pickup', 'clean', 'inspected'].flatMap((status) => {
      const ofStatus = rooms.filter((unit) => unit.housekeepingStatus === status)
      const occupied = ofStatus.filter(isOccupied).length
      return [
        [`occupied_statusCount_${status}`, occupied],
        [`vacant_statusCount_${status}`, ofStatus.length - occupied],
      ] as const
    })
    return {
      success: true,
      result: [
        {
          overallCount: String(rooms.length),
          ...Object.fromEntries(counts),
          outOfService: closed('out_of_service').length,
          outOfOrder: closed('out_of_order').length,
        },
      ],
    }
  })

  api.post('housekeeping/workTimeStatistics', ({ body }) => {
    const key = `${body.text('routineType') === 'inspection' ? 'insp' : 'qv'}_totalTime_in_progress`
    const nameOf = PERIOD_NAMES[body.oneOf('groupBy', ['day', 'week', 'month', 'year'])]
    const [first, last] = [body.number('startDate', 0), body.number('endDate', Infinity)]
    // Runs from 91 days ago up to today, oldest first. The map below keeps the order of insertion,
    // so the periods come out in order of time too.
    const days = Array.from({ length: DAYS }, (_, index) => dayFromToday(index + 1 - DAYS))
    const times = new Map<string, number>()
    for (const day of days.filter((time) => time >= first && time <= last)) {
      const name = nameOf(new Date(day * 1000))
      // A span of one second is enough, because sumsOf counts every day that the span touches as a
      // whole. Days of the same period add up: 3600 and 1800 seconds in one month give "5400".
      // Periods without any time are left out.
      const spent = sumsOf(demo, body.number('zubID'), { from: day, to: day + 1 })[key] ?? 0
      if (spent) times.set(name, (times.get(name) ?? 0) + spent)
    }
    return { statusStatistics: [...times].map(([statusDate, diff]) => ({ statusDate, diff: String(diff) })) }
  })
}
