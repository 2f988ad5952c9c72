/*
 * Lets users announce existing items, and lists, changes and removes those announcements. An
 * announcement stores only the key of its item, so `requested` first finds the item among those
 * the user may see and then looks for the stored announcement. `toWire` joins the two into the
 * answer, which means that title and text come from the item as it is now. The stored list is
 * replaced, not changed in place, when an announcement is saved or deleted.
 */
import type { AnnouncementRecord } from '@/common/announcements/announcementRecord'
import type { Api, Call } from '../api'
import { countComments } from '../comments/store'
import type { Fields } from '../fields'
import { hasRight, memberOf } from '../hotel/hotel'
import { isSameItem, itemRef, itemsFor, type DemoItem } from '../items/registry'
import { badRequest, refuse } from '../refusals'
import type { Demo } from '../state'
import { attachmentsOf, bindTicket } from '../uploads/pools'
import { announcementsOf, BACKGROUNDS, type DemoAnnouncement } from './seed'

/** The kinds that are named by their ID alone. No two of their items share a number. */
const ANNOUNCED_BY_ID = ['news', 'idea', 'handover', 'article']

/**
 * The expiration time is in seconds. Without one, or with 0, an announcement stays active.
 */
const isActive = ({ expirationTime }: DemoAnnouncement) =>
  !expirationTime || expirationTime * 1000 > Date.now()

function toWire(
  demo: Demo,
  { poolID, ...announcement }: DemoAnnouncement,
  item: DemoItem,
): AnnouncementRecord {
  // `poolID` is taken out above and not sent; the newest file of the pool goes out in its place,
  // as a list of at most one. Its name also takes precedence over a stored `imgUrl`.
  const attachements = attachmentsOf(demo, poolID).slice(-1)
  return {
    ...announcement,
    attachements,
    imgUrl: attachements[0]?.fileName ?? announcement.imgUrl,
    predefinedImg: BACKGROUNDS.find(({ key }) => key === announcement.imgKey),
    itemObj: {
      ...itemRef(item),
      title: item.title,
      text: item.text,
      createrID: item.authorID,
      createTime: item.createTime,
      commentCount: item.info?.taskID && countComments(demo, `task:${item.itemID}`),
    },
  }
}

/**
 * Returns only the fields of the chosen kind of picture. As the record is built anew on saving, a
 * change from an upload to a URL drops the old pool.
 */
function pictureOf(demo: Demo, body: Fields, before?: DemoAnnouncement) {
  const imgType = body.text('imgType')
  if (imgType === 'predefined') return { imgType, imgKey: body.text('imgKey') } as const
  if (imgType === 'url') return { imgType, imgUrl: body.text('imgUrl') } as const
  // An edit without a new ticket keeps the picture it had. A first upload has none to fall back on
  // and is rejected.
  const poolID = body.has('imgTicket') ? bindTicket(demo, body.text('imgTicket')) : before?.poolID
  return { imgType: 'upload', poolID: poolID ?? badRequest('the picture is missing') } as const
}

export function announcementRoutes(api: Api): void {
  const { demo } = api

  function requireRight({ body, userID }: Call): void {
    if (!hasRight(memberOf(demo, userID), body.number('zubID'), 'announcement', 'edit')) refuse('no access')
  }

  /** The item that a request names, and its announcement if it has one. */
  function requested(call: Call) {
    requireRight(call)
    const key = call.body.record('itemID')
    // The key is either an ID or a task with a day. A task item without a day matches `dayID` 0.
    const isNamed = ({ itemType, itemID, info }: DemoItem) =>
      key.has('ID')
        ? ANNOUNCED_BY_ID.includes(itemType) && itemID === key.number('ID')
        : info?.taskID === key.number('taskID') && (info.dayID ?? 0) === key.number('dayID')
    const item = itemsFor(demo, call.userID).find(isNamed) ?? refuse('item not found')
    return { item, stored: announcementsOf(demo).list.find((one) => isSameItem(one, item)) }
  }

  api.get('home/getAnnouncementBackgrounds', () => ({ success: true, imgs: BACKGROUNDS }))

  // An expired announcement is still announced, but no longer active.
  api.post('home/isAnnounced', (call) => {
    const { stored } = requested(call)
    return {
      success: true,
      isAnnounced: stored !== undefined,
      isActive: stored !== undefined && isActive(stored),
    }
  })

  api.post('home/getAnnouncement', (call) => {
    const { item, stored } = requested(call)
    return { success: true, announcement: toWire(demo, stored ?? refuse('not announced'), item) }
  })

  api.post('home/editAnnouncement', (call) => {
    const { body } = call
    const { item, stored } = requested(call)
    const state = announcementsOf(demo)
    const expiration = body.text('expiration')
    // An edit keeps its ID, and a new announcement takes the next number. An end time is kept only
    // if `expiration` is "time"; otherwise the field is undefined, which `isActive` reads as no
    // end.
    const saved: DemoAnnouncement = {
      ID: stored?.ID ?? ++state.lastID,
      itemType: item.itemType,
      itemID: item.itemID,
      headline: body.text('headline'),
      teaser: body.text('teaser', '') || null,
      ...pictureOf(demo, body, stored),
      expiration,
      expirationTime: expiration === 'time' ? body.number('expirationTime') : undefined,
      showToAllAllowed: body.flag('showToAllAllowed'),
    }
    // The saved announcement moves to the front, also after an edit. For a new one `stored` is
    // undefined, and the filter removes nothing.
    state.list = [saved, ...state.list.filter((one) => one !== stored)]
    return { success: true, announcement: toWire(demo, saved, item) }
  })

  api.post('home/deleteAnnouncement', (call) => {
    requireRight(call)
    const state = announcementsOf(demo)
    state.list = state.list.filter(({ ID }) => ID !== call.body.number('announcementID'))
    return { success: true }
  })

  // The register of items does not know their recipients, so all who may see an item get its announcement.
  api.post('home/getAnnouncements', ({ userID }) => {
    const items = itemsFor(demo, userID)
    // An announcement whose item this user cannot see matches nothing and drops out.
    const announcements = announcementsOf(demo)
      .list.filter(isActive)
      .flatMap((one) => items.filter((item) => isSameItem(one, item)).map((item) => toWire(demo, one, item)))
    return { success: true, announcements }
  })
}
