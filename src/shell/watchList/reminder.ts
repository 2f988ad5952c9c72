/** No reminder, one in a number of days, or one at a chosen moment. */
export type ReminderKind = '' | 'time' | 'datetime'

export interface Reminder {
  kind: ReminderKind
  days: number
  moment: Date | null
}

export const MOST_DAYS_AHEAD = 31

/** By the calendar, so that the clock time survives a change to or from summer time. */
function daysFrom(now: Date, days: number): Date {
  const later = new Date(now)
  later.setDate(later.getDate() + days)
  return later
}

export function reminderOf(remindTime: number, now: Date): Reminder {
  if (remindTime) return { kind: 'datetime', days: 1, moment: new Date(remindTime * 1000) }
  return { kind: '', days: 1, moment: daysFrom(now, 1) }
}

/** In Unix seconds. */
export function remindTimeOf({ kind, days, moment }: Reminder, now: Date): number | undefined {
  if (kind === 'time') return Math.ceil(daysFrom(now, days).getTime() / 1000)
  return kind === 'datetime' && moment ? Math.floor(moment.getTime() / 1000) : undefined
}
