import { getToday } from './calendar'
import { toStamp } from './stamps'

// Days are named by the Unix seconds of their local midnight.

/** Days that lay ahead when a screen showed them. */
const ahead = new Set<number>()

/** As an address names a day that is chosen now: not at all if that is today, so that a screen that stays open goes on to the next. */
export function inAddress(day: number): number | undefined {
  ahead.delete(day)
  return day === toStamp(getToday()) ? undefined : day
}

/**
 * The day that an address names, as long as it is a choice. One that lay ahead and has been reached is today, also if no screen was
 * open or lit then. One that was past already when it was chosen stays.
 */
export function chosenDay(named: number): number | undefined {
  const today = toStamp(getToday())
  if (named > today) ahead.add(named)
  return named === today || (named < today && ahead.has(named)) ? undefined : named
}
