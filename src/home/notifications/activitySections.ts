/*
 * Groups notifications by calendar day. A section's name is its day's start as text, which the
 * label turns back into a number to recognise today and yesterday.
 */
import { getDateText } from '@/core/dates/dateTexts'
import { t } from '@/i18n/lang'
import { getDayStart, getToday, getTodayPlusDays } from '@/lib/dates/calendar'
import type { ListSections } from '@/shell/list/listConfig'
import type { ActivityRecord } from '@/shell/notifications/notificationRecord'

/** One section per day, named by the day's start in milliseconds. */
export const activitySections: ListSections<ActivityRecord> = {
  // Timestamps are in seconds, while Date takes milliseconds.
  of: ({ timestamp }) => String(getDayStart(new Date(timestamp * 1000)).getTime()),

  label(name) {
    const day = Number(name)
    if (day === getToday().getTime()) return t('Today', 'home')
    return day === getTodayPlusDays(-1).getTime() ? t('Yesterday', 'home') : getDateText(new Date(day))
  },
}
