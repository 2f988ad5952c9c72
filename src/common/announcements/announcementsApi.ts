/*
 * Reads, lists, saves and deletes announcements, and asks whether an item has one. Requests about
 * a single item identify it through `about`. The answers pass through checks before use, so that a
 * refusal or a lacking field rejects instead of reaching the caller as data.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { toFlag, toList, type WireFlag, type WireNumber } from '@/lib/wire'
import {
  getItemIdObject,
  type AnnouncedItem,
  type AnnouncementRecord,
  type BackgroundTemplate,
} from './announcementRecord'

/**
 * `itemID` is an object here: `{ ID: 7 }`, or `taskID` and `dayID` for an item whose `ID` is
 * missing or 0.
 */
const about = (item: AnnouncedItem) => ({ itemID: getItemIdObject(item), zubID: item.zubID })

/** A refusal rejects. */
export const announcementsApi = {
  async isAnnounced(item: AnnouncedItem) {
    const answer = await ajax<{ isAnnounced?: WireFlag; isActive?: WireFlag }>('home/isAnnounced').post(
      about(item),
    )
    // Both flags must be there before they are converted, because `announceItem` passes them to
    // the editor to tell an existing announcement from a new one.
    ensureHolds(answer, 'isAnnounced', 'isActive')
    return { isAnnounced: toFlag(answer.isAnnounced), isActive: toFlag(answer.isActive) }
  },

  /** Those that the member's home page shows. The stored ones come first, so that they do not push the stream down. */
  list: (userID: number): UpdatingPromise<AnnouncementRecord[]> =>
    ajax<{ announcements?: AnnouncementRecord[] }>('home/getAnnouncements')
      .postc({ userID })
      .map((answer) => toList(ensureNotRefused(answer).announcements)),

  async backgrounds(): Promise<BackgroundTemplate[]> {
    const answer = await ajax<{ imgs?: BackgroundTemplate[] }>('home/getAnnouncementBackgrounds').get()
    return toList(ensureHolds(answer, 'imgs').imgs)
  },

  async get(item: AnnouncedItem): Promise<AnnouncementRecord> {
    const answer = await ajax<{ announcement: AnnouncementRecord }>('home/getAnnouncement').post(about(item))
    return ensureHolds(answer, 'announcement').announcement
  },

  async save(itemType: string, item: AnnouncedItem, fields: object): Promise<AnnouncementRecord> {
    const request = ajax<{ announcement: AnnouncementRecord }>('home/editAnnouncement')
    // `fields` is spread last and would win over `itemType`, `itemID` or `zubID`, so it must not
    // contain those names; what `saveFields` returns does not.
    return ensureSuccess(await request.post({ itemType, ...about(item), ...fields })).announcement
  },

  // Goes by the announcement's own ID, where reading and saving go by the item's.
  delete: (announcementID: WireNumber, zubID: number) =>
    ajax('home/deleteAnnouncement').post({ announcementID, zubID }).then(ensureSuccess),
}
