import { union, without } from '@/common/pickers/recipients/recipientLists'
import { t } from '@/i18n/lang'
import { namesOf } from '@/shell/recipients/recipientNames'
import { toast } from '@/ui/toast/toast'
import { onlySubscribers, outsidersOf } from '../calendars/subscribers'
import type { EventForm } from './model/eventForm'

/** So many of those who cannot be invited are named. */
const NAMED = 5

/** Whoever cannot be invited from the form's calendar is left out, and named. "Undo" goes back to the one before, if it is another. */
export function leaveOutsiders(
  form: Pick<EventForm, 'calendarID' | 'recipientList'>,
  formerID: number,
): void {
  const outsiders = outsidersOf(form.calendarID, form.recipientList)
  if (!outsiders.length) return
  form.recipientList = without(form.recipientList, outsiders)
  const more = outsiders.length > NAMED ? `, +${outsiders.length - NAMED}` : ''
  const removed = `${t('Removed', 'calendar')}: ${namesOf(outsiders.slice(0, NAMED))}${more}.`
  const undo = () =>
    Object.assign(form, { calendarID: formerID, recipientList: union(form.recipientList, outsiders) })
  const isOther = formerID !== form.calendarID
  toast.error(`${removed} ${onlySubscribers()}`, {
    action: isOther ? { label: t('Undo', 'mobileApp'), run: undo } : undefined,
  })
}
