import { currentTime } from '@/lib/dates/currentTime'
import { toDate } from '@/lib/dates/stamps'
import { isRecord, toNumber, type WireNumber } from '@/lib/wire'
import { countsAt, groupingOf, pointsOf, type GroupedPoint, type Grouping } from '../../period/grouping'
import { endOfDay, startOfDay, toSeconds } from '../../period/period'
import type { StatisticInputs } from '../contract/statisticInputs'

const GROUPINGS = ['day', 'week', 'month', 'year']

const isGrouping = (word: string): word is Grouping => GROUPINGS.includes(word)

/** Counts by the name of a day, week, month or year. The server writes an empty map as `[]`. */
export interface CreateDoneAnswer {
  statsCreated?: Record<string, WireNumber> | []
  statsDone?: Record<string, WireNumber> | []
  statsDiscarded?: Record<string, WireNumber> | []
}

export interface CreateDoneFigures {
  created: Record<string, unknown>
  done: Record<string, unknown>
  discarded: Record<string, unknown>
}

/** The unit of a line over time; undefined where only the totals are shown. */
export function lineGrouping({ groupBy = '', startDate, endDate }: StatisticInputs): Grouping | undefined {
  const word = groupBy.toLowerCase()
  if (word === 'auto') return groupingOf({ start: startDate, end: endDate })
  return isGrouping(word) ? word : undefined
}

export function kindOf(inputs: StatisticInputs): 'line' | 'bar' | 'doughnut' {
  if (lineGrouping(inputs)) return 'line'
  return inputs.sumDiagType === 'bar' || inputs.includeDone ? 'bar' : 'doughnut'
}

export function createDoneRequest(inputs: StatisticInputs, type: string | undefined, zubID: number) {
  const includeDoneInTimespan = inputs.includeDone ?? (kindOf(inputs) === 'doughnut' ? undefined : true)
  return {
    type,
    ...toSeconds({ start: inputs.startDate, end: inputs.endDate }),
    zubID,
    groupBy: lineGrouping(inputs) ?? 'year',
    includeDoneInTimespan,
  }
}

export function toFigures({ statsCreated, statsDone, statsDiscarded }: CreateDoneAnswer): CreateDoneFigures {
  const mapOf = (counts: unknown) => (isRecord(counts) ? counts : {})
  return { created: mapOf(statsCreated), done: mapOf(statsDone), discarded: mapOf(statsDiscarded) }
}

export const hasFigures = (figures: CreateDoneFigures): boolean =>
  Object.values(figures).some((counts) => isRecord(counts) && Object.keys(counts).length > 0)

export const sumOf = (counts: Record<string, unknown>): number =>
  Object.values(counts).reduce<number>((sum, count) => sum + toNumber(count), 0)

/** The line's points, from the first day of the period, or else of the zub, until its last or today. */
export function linePoints(inputs: StatisticInputs, zubCreateTime?: WireNumber): GroupedPoint[] {
  const first = startOfDay(inputs.startDate) ?? toDate(zubCreateTime)
  const grouping = lineGrouping(inputs)
  return first && grouping ? pointsOf(grouping, first, endOfDay(inputs.endDate) ?? currentTime()) : []
}

export const seriesAt = (points: readonly GroupedPoint[], { created, done }: CreateDoneFigures) => ({
  created: countsAt(points, created),
  done: countsAt(points, done),
})

/** Repair orders and guest requests can be discarded. */
export const showsDiscarded = ({ tmType = '' }: StatisticInputs): boolean =>
  ['repair', 'guest'].includes(tmType.toLowerCase())
