/*
 * Puts the end of a post into words, with `deactivate` choosing which of the form's other fields
 * counts: a date, a period or a number of quiet days.
 */
import { getDateTimeText } from '@/core/dates/dateTexts'
import { t, tn } from '@/i18n/lang'
import type { PostForm } from '../model/postForm'

const daysText = (count: number) => tn('One day', '%count days', count, 'tasks', { '%count': String(count) })
const hoursText = (count: number) =>
  tn('One hour', '%count hours', count, 'tasks', { '%count': String(count) })

const quietDaysText = (count: number) =>
  tn('One day without activity', '%count days without activity', count, 'news', { '%count': count })

/** When the post ends by itself, in a few words; nothing if it does not. */
export function validityText({ deactivate, deactivateOn, ...form }: PostForm): string | undefined {
  const { days, hours } = form.deactivateTime
  switch (deactivate) {
    case 'datetime':
      return t('Valid until %date', 'news', { '%date': getDateTimeText(deactivateOn) })
    case 'time':
      // A part that is 0 is dropped by the filter: 1 day and 12 hours give both texts joined by a
      // space, 3 days and 0 hours only the days.
      return [days && daysText(days), hours && hoursText(hours)].filter(Boolean).join(' ')
    case 'activity':
      return quietDaysText(form.deactivateActivity)
    default:
      return undefined
  }
}
