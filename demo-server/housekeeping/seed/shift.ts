import { dayFromToday, HOUR, now } from '../../clock'
import type { DemoWork } from '../model'

const MINUTE = 60
const BREAK = 30 * MINUTE

interface Span {
  from: number
  until: number
}

interface Shift extends Span {
  /** The time at each of the works, in their order. The last may still be under way. */
  spans: Span[]
  /** None on a shift that is still going on. */
  pause?: Span
}

/** A room takes somewhat more or less than planned, as rooms do. */
const lengthOf = ({ credits, unit }: DemoWork) => (credits - 4 + ((unit.ID * 7) % 11)) * MINUTE
const wayTo = ({ unit }: DemoWork) => (2 + (unit.ID % 4)) * MINUTE

/** One after the other, counted back from the end of the shift. Today's ends now. */
export function shiftOf(works: DemoWork[], daysFromToday: number): Shift {
  const day = dayFromToday(daysFromToday)
  const isOver = daysFromToday < 0
  const until = isOver ? day + 14 * HOUR + ((works[0]?.userID ?? 0) % 5) * 11 * MINUTE : Math.max(day, now())
  const middle = isOver ? Math.floor(works.length / 2) : -1

  let passed = 0
  const pass = (seconds: number): Span => ({ until: passed, from: (passed += seconds) })
  let pause: Span | undefined
  const spans = [...works.entries()].reverse().map(([index, work]) => {
    const isRunning = work === works.at(-1) && !isOver
    const span = pass(isRunning ? lengthOf(work) / 2 : lengthOf(work))
    if (index === middle) pause = pass(BREAK)
    pass(wayTo(work))
    return span
  })

  // However early in the day it is, all this has to have been today.
  const pace = Math.min(1, (until - day) / Math.max(passed, 1))
  const toTime = (ago: Span): Span => ({
    from: Math.round(until - ago.from * pace),
    until: Math.round(until - ago.until * pace),
  })
  return {
    spans: spans.reverse().map(toTime),
    pause: pause && toTime(pause),
    ...toTime({ from: passed, until: 0 }),
  }
}
