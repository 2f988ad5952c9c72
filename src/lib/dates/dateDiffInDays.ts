import { DAY_MS } from './units'

function dayNumber(date: Date): number {
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY_MS
}

/** Calendar days from `a` to `b`, whatever the times of day and daylight saving; negative when `b` is earlier. */
export function dateDiffInDays(a: Date, b: Date): number {
  return dayNumber(b) - dayNumber(a)
}
