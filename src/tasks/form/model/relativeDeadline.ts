import { getDaysInMonth, plusDays } from '@/lib/dates/calendar'
import { toStamp } from '@/lib/dates/stamps'
import { toFlag, toNumber } from '@/lib/wire'
import { beginOn, weekdayFlags, type Schedule } from './schedule'

/** How a template says when its items are due. The values come as the server has stored them. */
export interface DeadlineRule {
  /** Minutes after midnight; with `relativeHour`, from now. */
  timeUntilDeadline?: unknown
  daysUntilDeadline?: unknown
  relativeHour?: unknown
  /** The deadline is the next day that fits the repetition. */
  prioritizeRepeatOptions?: unknown
  hasRepeats?: unknown
  repeatType?: unknown
  rate?: unknown
  /** Sunday is 0. */
  dayOfWeek?: unknown
  monthType?: unknown
  repeatNumber?: unknown
  dayInWeekMonth?: unknown
  dayInMonth?: unknown
  annualDate?: unknown
  repetitionEnding?: unknown
  /** Days after the deadline. */
  repeatEnd?: unknown
}

interface Found {
  date?: Date
  fields?: Partial<Schedule>
}

export function toRepeatType(text: unknown): Schedule['repeatType'] {
  return text === 'daily' || text === 'monthly' || text === 'annual' ? text : 'weekly'
}

/** `today` on another day of a month, which may be counted from this one. A short month gives its last day. */
function onDay(today: Date, month: number, day: number): Date {
  const date = new Date(today)
  date.setMonth(month, 1)
  date.setDate(Math.min(day, getDaysInMonth(date)))
  return date
}

function nextWeekday(rule: DeadlineRule, today: Date, now: Date): Found {
  const repeatdays = weekdayFlags(Array.isArray(rule.dayOfWeek) ? rule.dayOfWeek.map(toNumber) : [])
  let date = today < now ? plusDays(today, 1) : today
  if (!repeatdays.includes(true)) console.error('Error! List of weekdays is empty!')
  else while (!repeatdays[date.getDay()]) date = plusDays(date, 1)
  return { date, fields: { repeatdays } }
}

function nextCountedWeekday(rule: DeadlineRule, today: Date, now: Date): Found {
  const dayInWeekMonth = toNumber(rule.dayInWeekMonth)
  const inMonth = (month: number) => {
    const first = onDay(today, month, 1)
    const date = plusDays(
      first,
      ((dayInWeekMonth - first.getDay() + 7) % 7) + 7 * (toNumber(rule.repeatNumber) - 1),
    )
    // A month without a fifth one gives its fourth.
    return date.getMonth() === first.getMonth() ? date : plusDays(date, -7)
  }
  const thisMonth = inMonth(today.getMonth())
  const date = thisMonth < now ? inMonth(today.getMonth() + 1) : thisMonth
  return { date, fields: { monthType: 'monthlyCount' } }
}

/** A month without that day is passed over: the series would stay on the day on which it begins. */
function nextDayOfMonth(rule: DeadlineRule, today: Date, now: Date): Found {
  const dayInMonth = Math.min(toNumber(rule.dayInMonth) || 1, 31)
  let month = today.getMonth()
  let date = onDay(today, month, dayInMonth)
  while (date < now || date.getDate() < dayInMonth) date = onDay(today, ++month, dayInMonth)
  return { date, fields: { monthType: 'monthlyFix' } }
}

/** Something yearly must not wait for the next leap year, so 29 February gives the 28th in the others. */
function nextAnniversary(rule: DeadlineRule, today: Date, now: Date): Found {
  const annual = new Date(toNumber(rule.annualDate) * 1000)
  const thisYear = onDay(today, annual.getMonth(), annual.getDate())
  return { date: thisYear < now ? onDay(today, annual.getMonth() + 12, annual.getDate()) : thisYear }
}

function byRepetition(rule: DeadlineRule, today: Date, now: Date): Found {
  if (rule.repeatType === 'weekly') return nextWeekday(rule, today, now)
  if (rule.repeatType === 'annual') return nextAnniversary(rule, today, now)
  if (rule.repeatType !== 'monthly') return { date: today }
  return (rule.monthType === 'monthlyCount' ? nextCountedWeekday : nextDayOfMonth)(rule, today, now)
}

function byDistance(rule: DeadlineRule, today: Date, now: Date): Found {
  if (rule.daysUntilDeadline == null || rule.daysUntilDeadline === '') return {}
  const isFromNow = Boolean(rule.relativeHour) || rule.relativeHour === 0
  const start = isFromNow ? new Date(now.getTime() + toNumber(rule.timeUntilDeadline) * 60_000) : today
  return { date: plusDays(start, toNumber(rule.daysUntilDeadline)) }
}

/** The schedule of an item that is made from the template now. With a `start`, only the repetition is the template's. */
export function relativeDeadline(rule: DeadlineRule, now = new Date(), start?: Date): Partial<Schedule> {
  const today = new Date(new Date(now).setHours(0, toNumber(rule.timeUntilDeadline), 0, 0))
  const find = toFlag(rule.prioritizeRepeatOptions) ? byRepetition : byDistance
  const { date: found, fields } = find(rule, today, now)
  const date = start ?? found
  const useRepeats = toFlag(rule.hasRepeats)
  const days = useRepeats && toFlag(rule.repetitionEnding) ? toNumber(rule.repeatEnd) : 0
  return {
    deadlineOption: 'select',
    useRepeats,
    repeatType: toRepeatType(rule.repeatType),
    repeatRate: toNumber(rule.rate) || 1,
    ...fields,
    ...(date && beginOn(toStamp(date), fields?.repeatdays?.with(date.getDay(), true))),
    ...(days > 0 && { repeatEnd: toStamp(plusDays(date ?? today, days)) }),
  }
}

/** A draft's hidden item has neither deadline nor repetition, so its record keeps the member's. */
export function draftSchedule(
  deadlineOption: unknown,
  fields: Record<string, unknown> = {},
): Partial<Schedule> {
  const numbers = (['repeatEnd', 'repeatRate'] as const)
    .filter((name) => fields[name])
    .map((name) => [name, toNumber(fields[name])] as const)
  const start = toNumber(fields.deadline) || toNumber(fields.startTime)
  const weekdays = Array.isArray(fields.repeatdays) ? fields.repeatdays.map(toFlag) : undefined
  return {
    ...Object.fromEntries(numbers),
    ...(start && beginOn(start, weekdays)),
    deadlineOption: deadlineOption === 'none' ? 'none' : 'select',
    useRepeats: 'useRepeats' in fields ? toFlag(fields.useRepeats) : undefined,
    repeatType: toRepeatType(fields.repeatType),
    monthType: fields.monthType === 'monthlyCount' ? 'monthlyCount' : 'monthlyFix',
  }
}
