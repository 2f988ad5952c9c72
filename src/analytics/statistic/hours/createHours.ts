import { isRecord, toNumber, type WireNumber } from '@/lib/wire'

type Counts = Record<string, WireNumber> | []

/** Counts by hour, "00" to "23". An empty map comes as `[]`. */
export interface HoursAnswer {
  stats?: Counts
  statsCreated?: Counts
  statsDone?: Counts
}

export const HOURS = Array.from({ length: 24 }, (_, hour) => String(hour).padStart(2, '0'))

const ENDPOINTS: Partial<Record<string, string>> = { done: 'doneByTime', created: 'createHoursExport' }

/** "done" and "created" ask for that series alone. */
export const hoursEndpoint = (mode = ''): string => `tmStatistic/${ENDPOINTS[mode] ?? 'createDoneHoursOfDay'}`

const byHour = (counts: Counts | undefined) =>
  HOURS.map((hour) => toNumber(isRecord(counts) ? counts[hour] : 0))

const isEmpty = (counts: Counts | undefined) => !counts || Object.keys(counts).length === 0

export interface HoursFigures {
  created?: number[]
  done?: number[]
}

/** Nothing when no hour has anything to show. */
export function toFigures(answer: HoursAnswer, mode = ''): HoursFigures | null {
  if (ENDPOINTS[mode]) return isEmpty(answer.stats) ? null : { [mode]: byHour(answer.stats) }
  const { statsCreated, statsDone } = answer
  if (isEmpty(statsCreated) && isEmpty(statsDone)) return null
  return { created: byHour(statsCreated), done: byHour(statsDone) }
}
