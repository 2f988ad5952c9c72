import { t, tn } from '@/i18n/lang'
import { REMINDER_MINUTES } from '@/tasks/form/model/reminders'

const HOUR = 60
const DAY = 24 * HOUR
const MINUTES = [...REMINDER_MINUTES, 180 * DAY]

export function reminderText(value: string): string {
  if (value === 'no') return t('never', 'tasks')
  const minutes = Number(value)
  if (!minutes) return t('at start', 'tasks')
  const [days, hours] = [minutes / DAY, minutes / HOUR]
  if (Number.isInteger(days))
    return tn('1 day before start', '%number days before start', days, 'calendar', { '%number': days })
  if (Number.isInteger(hours))
    return tn('1 hour before start', '%number hours before start', hours, 'calendar', { '%number': hours })
  return tn('1 minute before start', '%number minutes before start', minutes, 'calendar', {
    '%number': minutes,
  })
}

export const reminderChoices = () =>
  ['no', ...MINUTES.map(String)].map((value) => ({ value, label: reminderText(value) }))
