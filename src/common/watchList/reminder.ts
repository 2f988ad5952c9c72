import { plusDays } from '@/lib/dates/calendar'
import { toStamp } from '@/lib/dates/stamps'

/** No reminder, one in a number of days, or one at a chosen moment. */
export type ReminderKind = '' | 'time' | 'datetime'

export interface Reminder {
  kind: ReminderKind
  days: number
  /** Unix seconds. Nothing until that kind is chosen. */
  moment: number | null
}

export const MOST_DAYS_AHEAD = 31

export const reminderOf = (remindTime: number): Reminder => ({
  kind: remindTime ? 'datetime' : '',
  days: 1,
  moment: remindTime || null,
})

/** Tomorrow at this time. */
export const usualMoment = (now: Date): number => toStamp(plusDays(now, 1))

/** In Unix seconds. */
export function remindTimeOf({ kind, days, moment }: Reminder, now: Date): number | undefined {
  if (kind === 'time') return Math.ceil(plusDays(now, days).getTime() / 1000)
  return (kind === 'datetime' && moment) || undefined
}
