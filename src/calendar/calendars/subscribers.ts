import { isGroupRecord, type Recipient } from '@/common/pickers/recipients/recipientRef'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { calendars } from './calendars'

/**
 * Whom an appointment of the calendar can concern. Everybody in the zub, unless the calendar has chosen subscribers: members, and
 * groups with all of theirs.
 */
export function subscribersOf(calendarID: number): { memberIDs?: number[]; groupIDs?: number[] } {
  const subscriptions = calendars.find(calendarID)?.subscriptions
  if (!subscriptions || subscriptions.all) return {}
  const { user, group: groupIDs } = subscriptions
  return { memberIDs: [...new Set([...user, ...groupIDs.flatMap(zubs.getGroup2Users)])], groupIDs }
}

/** Those whom an appointment of the calendar cannot concern. */
export function outsidersOf(calendarID: number, recipients: readonly Recipient[]): Recipient[] {
  const { memberIDs, groupIDs } = subscribersOf(calendarID)
  return recipients.filter(
    (record) => (isGroupRecord(record) ? groupIDs : memberIDs)?.includes(record.ID) === false,
  )
}

export const onlySubscribers = (): string =>
  t('Only subscribers of this calendar can be invited.', 'calendar')
