import type { RepeatType, TaskRepeat, WindowUnit } from '../../item/taskRecord'

export interface Schedule {
  /** Unix seconds. It is kept while `deadlineOption` is "none", for when the member switches it on. */
  deadline: number | null
  deadlineOption: 'select' | 'none'
  /** Unset until the member has touched the switch. */
  useRepeats: boolean | undefined
  repeatType: Exclude<RepeatType, 'monthCount'>
  repeatRate: number
  repeatEnd: number | null
  /** The weekdays of a series, Sunday first, as they were chosen for a deadline on `firstWeekday`. See `repetitionDays`. */
  repeatdays: boolean[]
  firstWeekday: number
  /** On the deadline's day of the month, or on its weekday in that week. */
  monthType: 'monthlyFix' | 'monthlyCount'
}

export const SCHEDULE_FIELDS = [
  ...['deadline', 'deadlineOption', 'useRepeats', 'repeatType', 'repeatRate', 'repeatEnd'],
  ...['repeatdays', 'firstWeekday', 'monthType'],
] as const satisfies (keyof Schedule)[]

export interface CompletionWindow {
  completeEarly: boolean
  completeEarlyStep: number
  completeEarlyType: WindowUnit
  completeSubsequently: boolean
  completeSubsequentlyStep: number
  completeSubsequentlyType: WindowUnit
}

/** The picker offers two shorthands for a monthly repetition. */
export type RepeatChoice = Schedule['repeatType'] | 'quarterly' | 'halfyearly'

/** Monday is 1, Sunday 7. */
const weekdayNumber = (index: number): number => index || 7

/** The seven weekday flags with those on whose number is given; Sunday may be 0 or 7. */
export const weekdayFlags = (days: readonly number[]): boolean[] =>
  Array.from({ length: 7 }, (_, index) => days.some((day) => day % 7 === index))

/** The server names weekdays as its clocks do, which may be `daysAhead` of this device's at the start of the series. */
export function storedWeekdays(repeat: TaskRepeat | undefined, start: number, daysAhead: number): boolean[] {
  const days = (repeat?.dayOfWeek ?? []).map((day) => day - daysAhead + 7)
  return weekdayFlags(
    repeat?.type === 'weekly' && days.length ? days : [new Date(start * 1000).getDay(), ...days],
  )
}

/** The other way round: Monday is 1, Sunday 7. */
export const weekdaysToWire = (flags: readonly boolean[], daysAhead: number): number[] =>
  flags.flatMap((_, index) => (flags.at((index - daysAhead) % 7) ? weekdayNumber(index) : []))

/** A deadline, with the weekdays that were chosen for a series beginning on it. A new one falls on the deadline's own. */
export function beginOn(deadline: number, weekdays?: readonly boolean[]) {
  const firstWeekday = new Date(deadline * 1000).getDay()
  return { deadline, repeatdays: [...(weekdays ?? weekdayFlags([firstWeekday]))], firstWeekday }
}

/**
 * On which days a series falls: its weekdays, the day `dayInMonth`, or the `repeatNumber`-th weekday `dayInWeekMonth`. A deadline that
 * was moved to another of its weekdays leaves them all, and one that was moved off them takes its former one along.
 */
export function repetitionDays({ deadline, repeatdays, firstWeekday }: Schedule) {
  const date = new Date((deadline ?? 0) * 1000)
  const day = date.getDay()
  const isAsChosen = day === firstWeekday || repeatdays[day]
  return {
    repeatdays: isAsChosen ? repeatdays : repeatdays.with(firstWeekday, false).with(day, true),
    dayInMonth: date.getDate(),
    repeatNumber: Math.ceil(date.getDate() / 7),
    dayInWeekMonth: weekdayNumber(day),
  }
}

/** Another kind of repetition has an interval of its own. */
export function repetitionOf(choice: RepeatChoice): Pick<Schedule, 'repeatType' | 'repeatRate'> {
  if (choice === 'quarterly') return { repeatType: 'monthly', repeatRate: 3 }
  if (choice === 'halfyearly') return { repeatType: 'monthly', repeatRate: 6 }
  return { repeatType: choice, repeatRate: 1 }
}

const WINDOWS: Record<RepeatChoice, [step: number, unit: WindowUnit]> = {
  noRepeat: [2, 'weeks'],
  daily: [12, 'hours'],
  weekly: [3, 'days'],
  monthly: [1, 'weeks'],
  quarterly: [1, 'weeks'],
  halfyearly: [2, 'weeks'],
  annual: [2, 'months'],
}

/** Proposes a completion window that suits the rhythm, where none is in use. */
export function defaultConstraints(
  choice: RepeatChoice,
  { completeEarly, completeSubsequently }: Pick<CompletionWindow, 'completeEarly' | 'completeSubsequently'>,
): Partial<CompletionWindow> {
  const [step, unit] = WINDOWS[choice]
  return {
    ...(!completeEarly && { completeEarlyStep: step, completeEarlyType: unit }),
    ...(!completeSubsequently && { completeSubsequentlyStep: step, completeSubsequentlyType: unit }),
  }
}

export function toWindowUnit(text: string): WindowUnit {
  return text === 'hours' || text === 'days' || text === 'months' ? text : 'weeks'
}
