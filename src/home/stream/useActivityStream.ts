import { readEach } from '@/lib/wire'
import { openActivity } from '@/shell/items/openActivity'
import type { ListConfig } from '@/shell/list/listConfig'
import type { PageAnswer } from '@/shell/list/paging/pages'
import { useList } from '@/shell/list/useList'
import { toActivity, type ActivityRecord, type WireActivity } from '@/shell/notifications/notificationRecord'
import { activitySections } from '../notifications/activitySections'

export interface StreamAnswer extends PageAnswer {
  activities?: WireActivity[]
  /** The full notification list has the same entries under another name. */
  notifications?: WireActivity[]
}

type StreamConfig = Pick<ListConfig<ActivityRecord, StreamAnswer>, 'path'> &
  Partial<ListConfig<ActivityRecord, StreamAnswer>>

/** What has happened lately, by day. `config` names the screen's route and whatever else differs. */
export function useActivityStream(config: StreamConfig) {
  return useList<ActivityRecord, StreamAnswer>({
    url: 'activities.json',
    entries({ activities, notifications }) {
      const entries = activities ?? notifications
      return entries && readEach(entries, toActivity)
    },
    sections: activitySections,
    noSingleItem: true,
    // The list has noted its position itself.
    open: (entry) => openActivity(entry, { keepListPosition: true }),
    ...config,
  })
}
