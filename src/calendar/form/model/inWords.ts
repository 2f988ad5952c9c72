/*
 * Turns the form's content into pairs of label and text, the shared task words first and the
 * calendar's own after them, so that a form can be shown in words.
 */
import type { FormWords } from '@/common/form/formWords'
import { getDateText, getDateTimeText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import { sharedWords } from '@/tasks/form/model/inWords'
import { calendars } from '../../calendars/calendars'
import { reminderText } from '../fields/reminders'
import type { EventForm } from './eventForm'

/**
 * A calendar that the store does not know leaves undefined beside its label. All-day appointments
 * name the day without a clock time.
 */
export function eventInWords(form: EventForm): FormWords {
  const timeText = form.allDay ? getDateText : getDateTimeText
  return [
    ...sharedWords(form),
    [t('Calendar', 'calendar'), calendars.find(form.calendarID)?.name],
    [t('Start', 'calendar'), timeText(form.startTime)],
    [t('End', 'calendar'), timeText(form.endTime)],
    [t('Remind participants', 'calendar'), reminderText(form.remindRecipients)],
    [t('Remind creator', 'tasks'), reminderText(form.remindCreater)],
    [t('Remind subscribers', 'calendar'), reminderText(form.remindSubscriber)],
  ]
}
