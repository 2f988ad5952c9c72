/*
 * Wraps the notification endpoints in typed calls and holds no state of its own, so a caller that
 * pages through the list passes its position in as an index. Both page readers share `readPage`,
 * which turns the wire entries into records. The calls that change something pass the answer to
 * `ensureNotRefused` before they resolve.
 */
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused, ensureSuccess, RefusedError } from '@/core/http/answers'
import { readEach, toFlag, toNumber, type WireFlag, type WireNumber } from '@/lib/wire'
import { toNotification, type NotificationRecord, type WireNotification } from './notificationRecord'

export const PAGE_SIZE = 10

export interface NotificationPage {
  entries: NotificationRecord[]
  /** Null when the server did not count. */
  count: number | null
}

/** Where in the server's list to look from. */
export interface NotificationIndex {
  timeIndex: number
  hashIndex: string
}

interface PageAnswer {
  notifications?: WireNotification[]
  notificationCount?: WireNumber | null
}

interface NotificationSettings {
  subscribeNewsletter: WireFlag
  sendDailySummary: WireFlag
  dailySummaryTime: string
  sendNoHTML: WireFlag
  emailSwitch: WireFlag
  emailSettings: unknown
  pushSwitch: WireFlag
  pushTimer: unknown
  pushSettings: unknown
}

/**
 * Without an index the spread adds nothing, and only `count` is sent.
 */
async function readPage(endpoint: string, index?: NotificationIndex): Promise<NotificationPage> {
  const answer = await ajax<PageAnswer>(endpoint, { params: { ...index, count: PAGE_SIZE } }).get(false)
  const { notifications, notificationCount } = ensureSuccess(answer)
  // An answer without a list counts as refused, so an empty page always means that the server sent
  // an empty list.
  if (!notifications) throw new RefusedError(answer)
  // The loose comparison catches a missing count as well as null, while a count of 0 stays 0.
  return {
    entries: readEach(notifications, toNotification),
    count: notificationCount == null ? null : toNumber(notificationCount),
  }
}

export const notificationsApi = {
  getFirstPage: () => readPage('notification/first-page'),

  getOlderPage: (index: NotificationIndex) => readPage('notification/list', index),

  async hasChanged(index: NotificationIndex, notificationCount: number): Promise<boolean> {
    const params = { ...index, notificationCount }
    return toFlag((await ajax<{ changed?: WireFlag }>('notification/changes', { params }).get(false)).changed)
  },

  async getCount(): Promise<number> {
    return toNumber(ensureSuccess(await ajax<PageAnswer>('notificationsCount').post()).notificationCount)
  },

  // The IDs travel as one string, so [4, 7] is sent as "4|7"; `deactivateNotifications` sends its
  // array as it is.
  async deleteNotifications(ids: readonly WireNumber[]): Promise<void> {
    const request = ajax('notification/delete')
    ensureNotRefused(await request.post({ notificationIDString: ids.join('|') }))
  },

  async deactivateNotifications(actionIDs: readonly WireNumber[]): Promise<void> {
    ensureNotRefused(await ajax('notification/deactivate/').patch({ actionIDs }))
  },

  getNotificationSettings: () => ajax<NotificationSettings>('user/getNotificationSettings.json').get(),

  async setNotificationSettings(settings: NotificationSettings): Promise<void> {
    ensureNotRefused(await ajax('user/setNotificationSettings').post(settings))
  },
}
