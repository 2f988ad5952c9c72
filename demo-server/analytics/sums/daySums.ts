import { DAY, dayFromToday, dayOfTime } from '../../clock'
import type { DemoWork } from '../../housekeeping/model'
import { housekeepingOf } from '../../housekeeping/state'
import { defineState, type Demo } from '../../state'
import type { Span } from '../counting'
import { addUp, figuresOf, type Figures } from './workFigures'

/** How far the houses' figures go back. */
export const DAYS = 92

/** The house is fuller at the weekend, and filled up during the last months. */
function busyness(day: number): number {
  const weekday = new Date(day * 1000).getDay()
  const daysAgo = (dayFromToday(0) - day) / DAY
  return ([0.9, 0.72, 0.76, 0.82, 0.88, 1.04, 1.08][weekday] ?? 1) * (1.04 - (0.25 * daysAgo) / DAYS)
}

/** Yesterday's figures stand for all days before it: its works are the last whole day that the demo has. */
const pastWorks = defineState((demo) => {
  const { works } = housekeepingOf(demo)
  return works.filter(({ day, routine }) => day === dayFromToday(-1) && routine.variant === 'housekeeping')
})

function todaysWorks(demo: Demo): DemoWork[] {
  const { works } = housekeepingOf(demo)
  return works.filter(({ day, routine }) => day === dayFromToday(0) && routine.variant === 'housekeeping')
}

function workersOf(works: readonly DemoWork[]): Figures {
  const count = (type: string) =>
    new Set(
      works.filter(({ routine, userID }) => routine.type === type && userID).map(({ userID }) => userID),
    ).size
  const [cleaners, inspectors] = [count('housekeeping'), count('inspection')]
  return {
    numCleaners: cleaners,
    numInspectors: inspectors,
    qv_numWorkers_assignedWork: cleaners,
    insp_numWorkers_assignedWork: inspectors,
  }
}

/** The days of the span for which there are figures, each as a share of a full day. */
function sharesOf({ from, to }: Span): number[] {
  const last = Math.min(dayOfTime(to - 1), dayFromToday(-1))
  const days = Array.from({ length: DAYS }, (_, index) => dayFromToday(-1 - index))
  return days.filter((day) => day >= dayOfTime(from) && day <= last).map(busyness)
}

const times = (figures: Figures, shares: readonly number[]): Figures =>
  Object.fromEntries(
    Object.entries(figures).map(([key, value]) => [
      key,
      shares.reduce((sum, share) => sum + Math.round(value * share), 0),
    ]),
  )

export function sumsOf(demo: Demo, zubID: number, span: Span, userID?: number): Figures {
  const { labels, units } = housekeepingOf(demo)
  const names = new Map(labels.map(({ ID, name }) => [ID, name]))
  const isAsked = (work: DemoWork) =>
    work.routine.zubID === zubID && (userID === undefined || work.userID === userID)
  const dayFigures = (works: DemoWork[]) =>
    addUp([...works.map((work) => figuresOf(work, names)), workersOf(works)])

  const shares = sharesOf(span)
  const withToday = span.from < dayFromToday(1) && span.to > dayFromToday(0)
  const rooms = units.filter((unit) => unit.zubID === zubID && unit.roomType === 'room').length
  const past = dayFigures(pastWorks(demo).filter(isAsked))
  return addUp([
    // Whoever has left had come. Most rooms were ready for them, and needed no work.
    times({ ...past, numCheckin: past.numCheckout ?? 0 }, shares),
    withToday ? dayFigures(todaysWorks(demo).filter(isAsked)) : {},
    { numTotalRooms: rooms * (shares.length + (withToday ? 1 : 0)) },
  ])
}

/** Who worked in the zub. */
export function membersWithSums(demo: Demo, zubID: number): number[] {
  const works = [...pastWorks(demo), ...todaysWorks(demo)].filter(({ routine }) => routine.zubID === zubID)
  return [...new Set(works.map(({ userID }) => userID))].filter(Boolean)
}
