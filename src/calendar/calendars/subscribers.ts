import { isGroupRecord, type Recipient } from '@/common/pickers/recipients/recipientRef'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { calendars } from './calendars'

/** Whom an appointment of the calendar can concern. Everybody in the zub, unless the calendar has chosen subscribers. */
export function subscribersOf(calendarID: number): { memberIDs?: number[]; groupIDs?: number[] } {
  const subscriptions = calendars.find(calendarID)?.subscriptions
  if (!subscriptions || subscriptions.all) return {}
  return { memberIDs: subscriptions.user, groupIDs: subscriptions.group }
}

/** Those whom an appointment of the calendar cannot concern. A member may subscribe through a group. */
export function outsidersOf(calendarID: number, recipients: readonly Recipient[]): Recipient[] {
  const { memberIDs, groupIDs } = subscribersOf(calendarID)
  if (!memberIDs || !groupIDs) return []
  return recipients.filter((record) =>
    isGroupRecord(record)
      ? !groupIDs.includes(record.ID)
      : !memberIDs.includes(record.ID) && !zubs.getUser2Groups(record.ID).some((ID) => groupIDs.includes(ID)),
  )
}

export const onlySubscribers = (): string =>
  t('Only subscribers of this calendar can be invited.', 'calendar')
