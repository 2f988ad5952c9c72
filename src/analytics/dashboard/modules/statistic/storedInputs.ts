/*
 * Turns the loosely typed options that a board stores into the inputs of a statistic. Both ranges,
 * the shown one and the compared one, go through periodOfRange and come out as day texts; the
 * other options are narrowed by small converters that leave unusable values undefined. For the
 * second set of figures, comparedInputs puts the compared dates in the place of the main ones and
 * keeps everything else.
 */
import { tn } from '@/i18n/lang'
import { getTodayPlusDays } from '@/lib/dates/calendar'
import { toFlag, toNumber, toText } from '@/lib/wire'
import { dayText, type Period } from '../../../period/period'
import type { StatisticInputs } from '../../../statistic/contract/statisticInputs'

/** "30" is the last 30 days, today included; "-60_-30" is from 60 until 30 days ago. */
export function periodOfRange(range: unknown): Period {
  const [from = '', to] = toText(range).split('_')
  // A range that does not start with a number gives an empty period, and storedInputs then leaves
  // both of its dates undefined.
  if (!from || !Number.isFinite(Number(from))) return {}
  // A single number counts today as one of its days, so "30" becomes [-29, 0], and "-30" gives the
  // same. Two parts are taken with their signs: "-60_-30" becomes [-60, -30].
  const days = to === undefined ? [1 - Math.abs(Number(from)), 0] : [Number(from), toNumber(to)]
  const [start = 0, end = 0] = days
  return { start: dayText(getTodayPlusDays(start)), end: dayText(getTodayPlusDays(end)) }
}

/** In words, where the range has any. */
export function rangeText(range: unknown): string {
  const number = toNumber(range)
  return number > 0 ? tn('Last day', 'Last %number days', number, 'tasks', { '%number': number }) : ''
}

const text = (value: unknown) => (typeof value === 'string' && value ? value : undefined)
/**
 * An option that is not set stays undefined, which keeps it apart from one that is stored as
 * switched off.
 */
const flag = (value: unknown) => (value == null || value === '' ? undefined : toFlag(value))

/** The inputs of a statistic module, from the options that a board stores. */
export function storedInputs(options: Record<string, unknown>): StatisticInputs {
  const period = periodOfRange(options.range)
  const compared = periodOfRange(options.rangeCompare)
  return {
    tmType: text(options.tmType),
    zubId: toNumber(options.zubID) || undefined,
    startDate: period.start,
    endDate: period.end,
    startDateCompare: compared.start,
    endDateCompare: compared.end,
    includeDone: flag(options.includeDoneInTimespan),
    showLabels: flag(options.showLabels),
    type: text(options.type),
    groupBy: text(options.groupBy),
    mode: text(options.mode),
    diagramType: text(options.diagramType),
    maxEntries: toNumber(options.maxEntries) || undefined,
    routineType: text(options.routineType),
    splitOccupiedVacant: flag(options.splitOccupiedVacant),
    splitDirtyPickup: flag(options.splitDirtyPickup),
    hideOverview: flag(options.hideOverview),
    hideTimeTable: flag(options.hideTimeTable),
  }
}

/** The same statistic for the period that it is compared with. */
export const comparedInputs = (inputs: StatisticInputs): StatisticInputs => ({
  ...inputs,
  startDate: inputs.startDateCompare,
  endDate: inputs.endDateCompare,
})
