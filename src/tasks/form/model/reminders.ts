import { t, tn } from '@/i18n/lang'

const HOUR = 60
const DAY = 24 * HOUR

export const REMINDER_MINUTES = [
  ...[0, 5, 15, 30],
  ...[1, 2, 3, 6, 8, 10].map((hours) => hours * HOUR),
  ...[1, 2, 3, 5, 7, 10, 14, 30, 45, 60, 90, 120].map((days) => days * DAY),
]

export function reminderText(value: string): string {
  if (value === 'no') return t('never', 'tasks')
  const minutes = Number(value)
  if (!minutes) return t('at deadline', 'tasks')
  const [days, hours] = [minutes / DAY, minutes / HOUR]
  if (Number.isInteger(days))
    return tn('1 day before deadline', '%number days before deadline', days, 'tasks', { '%number': days })
  if (Number.isInteger(hours))
    return tn('1 hour before deadline', '%number hours before deadline', hours, 'tasks', { '%number': hours })
  return tn('1 minute before deadline', '%number minutes before deadline', minutes, 'tasks', {
    '%number': minutes,
  })
}

export const reminderChoices = () =>
  ['no', ...REMINDER_MINUTES.map(String)].map((value) => ({ value, label: reminderText(value) }))
