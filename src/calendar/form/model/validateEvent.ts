/*
 * Checks an appointment form and gives back a text for each field that fails. Each finding is
 * either a text or something falsy, and the last step keeps the texts, so an empty object means
 * that the form may be sent.
 */
import { isAfterDay } from '@/core/dates/hotelClock'
import { t } from '@/i18n/lang'
import { VISIBILITY } from '@/tasks/form/model/formRecord'
import { newCreatorError } from '@/tasks/form/model/validate'
import { endOf, type EventForm } from './eventForm'

/** What is missing or wrong, in words for the member. */
export type EventErrors = Partial<
  Record<
    'headline' | 'calendarID' | 'endTime' | 'repeatEnd' | 'recipientList' | 'public' | 'newCreater',
    string
  >
>

/**
 * With times from 9:00 to 9:00 the text about equal times is given, from 10:00 to 9:00 the one
 * about order. All-day forms pass both unseen.
 */
export function validateEvent(form: EventForm): EventErrors {
  const { startTime, endTime, allDay, useRepeats, repeatEnd } = form
  const required = t('This field is required!', 'tasks')
  const isForSome = form.public !== VISIBILITY.public && form.public !== VISIBILITY.everyone
  const findings = {
    headline: !form.headline.trim() && required,
    calendarID: !form.calendarID && required,
    endTime:
      !allDay &&
      ((startTime === endTime && t('Start and end time should not be equal!', 'calendar')) ||
        (startTime > endTime && t('The end must be after the start.', 'calendar'))),
    repeatEnd:
      useRepeats &&
      repeatEnd &&
      // An end at midnight belongs to the day before.
      isAfterDay(allDay ? 0 : form.zubID, endOf(form) - 1, repeatEnd) &&
      t('The repetition must not end before the appointment.', 'calendar'),
    recipientList:
      isForSome && !form.recipientList.length && t('Please choose at least one recipient.', 'tasks'),
    public: form.public === VISIBILITY.unset && t('Please choose who may see this.', 'tasks'),
    newCreater: newCreatorError(form),
  } satisfies Record<keyof EventErrors, unknown>
  // Drops what is false, undefined or empty, so callers can count keys.
  return Object.fromEntries(Object.entries(findings).filter(([, text]) => text))
}
