import { membersOfZub, memberOf } from '../hotel/hotel'
import { itemsFor, type DemoItem } from '../items/registry'
import type { Demo } from '../state'
import type { Notice } from './notice'

type SeededNotice = Omit<Notice, 'ID'>

const HOUR = 3600
const DAY = 24 * HOUR
const ITEM_NOTICES = 18
const JOIN_NOTICES = 24
const UNREAD_JOINS = 2

const isFirstOfSeries = ({ info }: DemoItem, index: number, items: DemoItem[]) =>
  !info?.taskID || items[index - 1]?.info?.taskID !== info.taskID

/** Routines plan a day's rooms; no colleague creates them. */
const isPlannedWork = ({ itemType }: DemoItem) => itemType.endsWith('WorkGroup')

/** What colleagues have lately created, in whichever areas the demo has. */
function itemNotices(demo: Demo, userID: number, startedAt: number): SeededNotice[] {
  return itemsFor(demo, userID)
    .filter(({ authorID, createTime }) => authorID !== userID && createTime < startedAt)
    .filter((item) => !isPlannedWork(item))
    .filter(isFirstOfSeries)
    .slice(0, ITEM_NOTICES)
    .map((item) => ({
      item,
      actorID: item.authorID,
      actionType: 'create',
      text: 'created this',
      time: item.createTime,
      isRead: item.createTime < startedAt - 3 * DAY,
    }))
}

function joinNotices(demo: Demo, userID: number, zubID: number, startedAt: number): SeededNotice[] {
  return membersOfZub(demo, zubID)
    .filter(({ ID }) => ID !== userID)
    .slice(-JOIN_NOTICES)
    .map(({ ID, record }, position) => {
      const time = startedAt - 5 * HOUR - position * (position + 1) * DAY
      return {
        item: { itemType: 'user', itemID: ID, zubID, title: record.name, authorID: ID, createTime: time },
        actorID: ID,
        actionType: 'join',
        text: `joined the team as ${record.position ?? 'a colleague'}`,
        time,
        isRead: position >= UNREAD_JOINS,
      }
    })
}

function adminNotices(zubID: number, startedAt: number): SeededNotice[] {
  const notice = (itemType: string, title: string, actionType: string, text: string, age: number) => {
    const time = startedAt - age
    const item: DemoItem = { itemType, itemID: zubID, zubID, title, authorID: 0, createTime: time }
    return { item, actionType, text, time, isRead: false }
  }
  return [
    notice(
      'zub',
      'New device',
      'deviceApproval',
      'the tablet at the front desk is waiting for approval',
      HOUR / 3,
    ),
    notice('backup', 'Weekly backup', 'backupReady', 'ready for download', DAY + 2 * HOUR),
  ]
}

export function seedNotices(demo: Demo, userID: number, startedAt: number): SeededNotice[] {
  const { homezubID, isAdmin } = memberOf(demo, userID).record
  return [
    ...itemNotices(demo, userID, startedAt),
    ...joinNotices(demo, userID, homezubID, startedAt),
    ...(isAdmin ? adminNotices(homezubID, startedAt) : []),
  ]
}
