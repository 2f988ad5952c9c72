/*
 * Words the reminders of an appointment relative to its start, by giving the shared reminderTexts
 * the tasks' minutes and one longer choice.
 */
import { t, tn } from '@/i18n/lang'
import { REMINDER_MINUTES, reminderTexts } from '@/tasks/form/model/reminders'

/**
 * In minutes, like the list it joins: 180 days are 259200.
 */
const HALF_A_YEAR = 180 * 24 * 60

export const { reminderText, reminderChoices } = reminderTexts([...REMINDER_MINUTES, HALF_A_YEAR], {
  atOnce: () => t('at start', 'tasks'),
  days: (count) =>
    tn('1 day before start', '%number days before start', count, 'calendar', { '%number': count }),
  hours: (count) =>
    tn('1 hour before start', '%number hours before start', count, 'calendar', { '%number': count }),
  minutes: (count) =>
    tn('1 minute before start', '%number minutes before start', count, 'calendar', { '%number': count }),
})
