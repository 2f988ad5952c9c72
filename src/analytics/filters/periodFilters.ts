import { getTodayPlusDays } from '@/lib/dates/calendar'
import type { WireNumber } from '@/lib/wire'
import type { FilterPatch, Filters } from '@/shell/list/filters/filters'
import { dayText, startOfDay, type Period } from '../period/period'
import { periodOfPreset } from '../period/presets'

/** Under which parameters a period is kept: the preset's name, and the two days of a custom one. */
export interface PeriodKeys {
  preset: string
  start: string
  end: string
}

export const MAIN_PERIOD: PeriodKeys = { preset: 'dateRange', start: 'start', end: 'end' }
export const COMPARED_PERIOD: PeriodKeys = {
  preset: 'dateRangeCompare',
  start: 'startCompare',
  end: 'endCompare',
}

export const periodDefaults = (): Filters => ({
  dateRange: 'lastDays_30',
  dateRangeCompare: 'custom',
  startCompare: dayText(getTodayPlusDays(-61)),
  endCompare: dayText(getTodayPlusDays(-31)),
})

/** `zub` is the one with which "overall" begins. */
export function periodIn(filters: Filters, keys: PeriodKeys, zub?: { createTime?: WireNumber }): Period {
  const preset = filters[keys.preset] ?? ''
  if (preset !== 'custom') return periodOfPreset(preset, zub)
  // An address may hold anything.
  const dayIn = (key: string) => {
    const day = startOfDay(filters[key])
    return day && dayText(day)
  }
  return { start: dayIn(keys.start), end: dayIn(keys.end) }
}

/** Sets one day of a custom period, and takes the other along if it would lie on the wrong side. */
export function moveDay(period: Period, keys: PeriodKeys, side: keyof Period, day: Date): FilterPatch {
  const next = { ...period, [side]: dayText(day) }
  const [start, end] = [startOfDay(next.start), startOfDay(next.end)]
  const isTurned = start && end && end < start
  return {
    [keys.preset]: 'custom',
    [keys.start]: isTurned ? dayText(day) : next.start,
    [keys.end]: isTurned ? dayText(day) : next.end,
  }
}
