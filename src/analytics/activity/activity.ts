/*
 * Reads the activity counts of users or devices per zub, and gives the column titles for the same
 * kind. Titles and counts are matched by position alone, so their orders have to stay in step.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { t } from '@/i18n/lang'
import { plusDays } from '@/lib/dates/calendar'
import { toStamp } from '@/lib/dates/stamps'
import { isRecord, toNumber } from '@/lib/wire'

export type ActivityKind = 'users' | 'devices'

/** The titles of the columns, by the number under which exports know them, from 1. */
export const activityTitles = (kind: ActivityKind): string[] =>
  kind === 'users'
    ? [
        t('Overall', 'statistic'),
        t('Logged in', 'statistic'),
        t('Logged in for last 30 days', 'statistic'),
        t('Logged in for last 7 days', 'statistic'),
      ]
    : [
        t('Overall', 'statistic'),
        t('Active', 'statistic'),
        t('Active in last 30 days', 'statistic'),
        t('Active in last 7 days', 'statistic'),
      ]

const daysAgo = (days: number) => toStamp(plusDays(new Date(), -days))

/** The counts of each zub, in the order of the titles. */
export async function getActivity(
  kind: ActivityKind,
  zubs: readonly number[],
): Promise<{ zubID: number; counts: number[] }[]> {
  const isOfUsers = kind === 'users'
  // Users get three bounds: 0, 30 days ago and 7 days ago. Devices get only the last two.
  const minTime = [...(isOfUsers ? [0] : []), daysAgo(30), daysAgo(7)]
  const answer = await ajax<{ result?: unknown }>(
    isOfUsers ? 'analytics/getActiveUsers' : 'analytics/getActiveDevices',
  ).post({ zubs, minTime })
  const { result } = ensureHolds(answer, 'result')
  // The zub IDs are the keys of a map and so arrive as text. Null counts become an empty list, and
  // a result that is no record gives no rows.
  return Object.entries(isRecord(result) ? result : {}).map(([zubID, counts]) => ({
    zubID: toNumber(zubID),
    counts: Object.values(counts ?? {}).map(toNumber),
  }))
}
