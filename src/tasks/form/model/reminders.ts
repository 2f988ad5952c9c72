/*
 * Turns reminder lead times, held as strings, into texts and into choices for a field. A factory
 * takes the minutes on offer and the wording, and both functions it returns share one lookup; the
 * last statement binds it to deadlines. The wordings are functions, so a text is looked up when it
 * is needed and not on import.
 */
import { capitalised } from '@/i18n/capitalised'
import { t, tn } from '@/i18n/lang'

const HOUR = 60
const DAY = 24 * HOUR

export const REMINDER_MINUTES = [
  ...[0, 5, 15, 30],
  ...[1, 2, 3, 6, 8, 10].map((hours) => hours * HOUR),
  ...[1, 2, 3, 5, 7, 10, 14, 30, 45, 60, 90, 120].map((days) => days * DAY),
]

type Wording = Record<'days' | 'hours' | 'minutes', (count: number) => string> & { atOnce: () => string }

/** How long before an event its reminder comes, in the largest unit that fits, and the choices for a field. */
export function reminderTexts(minutesOffered: readonly number[], wording: Wording) {
  function textOf(value: string): string {
    if (value === 'no') return t('never', 'tasks')
    const minutes = Number(value)
    // Catches 0, which would otherwise pass the next test as "0 days", and text that is no number,
    // since NaN is falsy too.
    if (!minutes) return wording.atOnce()
    // Days go first because whole days are whole hours as well: 2880 gives 2 days, 120 gives 2
    // hours and 90 stays 90 minutes.
    if (minutes % DAY === 0) return wording.days(minutes / DAY)
    return minutes % HOUR === 0 ? wording.hours(minutes / HOUR) : wording.minutes(minutes)
  }
  const reminderText = (value: string) => capitalised(textOf(value))
  const reminderChoices = () =>
    ['no', ...minutesOffered.map(String)].map((value) => ({ value, label: reminderText(value) }))
  return { reminderText, reminderChoices }
}

export const { reminderText, reminderChoices } = reminderTexts(REMINDER_MINUTES, {
  atOnce: () => t('at deadline', 'tasks'),
  days: (count) =>
    tn('1 day before deadline', '%number days before deadline', count, 'tasks', { '%number': count }),
  hours: (count) =>
    tn('1 hour before deadline', '%number hours before deadline', count, 'tasks', { '%number': count }),
  minutes: (count) =>
    tn('1 minute before deadline', '%number minutes before deadline', count, 'tasks', { '%number': count }),
})
