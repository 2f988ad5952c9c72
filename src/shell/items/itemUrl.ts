/*
 * Turns an item into the route of the screen that shows it. `getItemURL` looks the item's type up
 * in a table of rules; a type without a row is sought among the configured task tools, and failing
 * that the item leads to the page of its user. A rule builds its string from the IDs the item
 * carries, and an empty string means that there is nothing to open. Admin notices can give an
 * address on the zub's host, which `switchToPost` ignores and `openActivity` opens outside the
 * app.
 */
import { router } from '@/core/navigation/router'
import { zubPage } from '@/core/zubs/zubHosts'
import { zubs } from '@/core/zubs/zubs'
import { path } from '@/lib/path'
import { toFlag, toNumber, type WireNumber } from '@/lib/wire'
import { idOf, typeOf, type ItemRef } from './itemRef'
import { findTool } from './taskTool'
import {
  EVENT_TYPES,
  GUEST_TYPES,
  INSPECTION_TYPES,
  REPAIR_TYPES,
  TASK_TYPES,
  typeTable,
  WALK_TYPES,
} from './typeTable'

type Rule = (item: ItemRef) => string

/** An item that lacks the ID its route needs has no route. */
const withId = (prefix: string, id: WireNumber | undefined) =>
  id == null ? '' : prefix + encodeURIComponent(id)

const byId = (prefix: string) => (item: ItemRef) => withId(prefix, idOf(item))
/**
 * The item's own ID wins over the one in `info`. When both are missing, 0 takes their place, so a
 * bare `task` still gets the route `/tasks/detail/0/0`.
 */
const taskIdOf = (item: ItemRef) => item.taskID ?? item.info?.taskID ?? 0
const dayIdOf = (item: ItemRef) => item.dayID ?? item.info?.dayID ?? 0
const offers = (item: ItemRef, action: string) => item.actionTypes?.includes(action) ?? false

function handoverRoute(item: ItemRef): string {
  // An empty route has to stay empty: with "/chat" appended, a handover without an ID would lead
  // to the chat screen.
  const route = withId('/handover/detail/', idOf(item))
  return route && toFlag(item.info?.guestComm) ? `${route}/chat` : route
}

function momentRoute(item: ItemRef): string {
  const id = idOf(item)
  // Either of these actions sends the item to the list even when it has an ID: moment 12 with
  // `addMomentLoginSummary` opens `/moments`.
  const isSummary = offers(item, 'addMoment') || offers(item, 'addMomentLoginSummary')
  return id && !isSummary ? path`/moments/${id}` : '/moments'
}

/**
 * Builds a new item from `info` and sends it through `getItemURL` again. A report on a comment
 * leads to what was commented on: `comment.idea` with ID 4 becomes `idea` and gives
 * `/ideas/detail/4`. Only the fields copied here reach the second lookup, so a rule that reads
 * another one, such as `chatID`, finds nothing.
 */
function reportedObjectRoute({ info, zubID }: ItemRef): string {
  return getItemURL({
    itemType: info?.objectType?.replace('comment.', ''),
    itemID: info?.ID,
    taskID: info?.taskID,
    dayID: info?.dayID,
    zubID,
  })
}

function adminPageOf(item: ItemRef): string | null {
  // The order decides when several actions are offered: `reject` together with `deviceApproval`
  // leads to the devices page. The headline counts only when neither is there.
  if (offers(item, 'deviceApproval')) return '/admin/devices'
  if (offers(item, 'reject')) return '/admin/user'
  return /backup/i.test(item.headline ?? '') ? '/admin/backup' : null
}

/** The admin pages exist only in the web client, so their route is an address on the zub's own host. */
function adminNoticeRoute(item: ItemRef): string {
  // This is a route inside the app and needs no zub, so it is settled before the admin pages, also
  // when `reject` is offered as well.
  if (offers(item, 'collectiveTaskExpired')) return '/tasks?state=expired&periodStart=01.01.2012'
  const page = adminPageOf(item)
  return page ? zubPage(zubs.get()[toNumber(item.zubID)], page) : ''
}

function toolEntryRoute(item: ItemRef): string {
  const type = typeOf(item)
  // An item of type `taskIDMatchDbObject` names its tool in `info.type`: with `lost` there, the
  // tool whose key is `lost` is found.
  const tool = findTool(type === 'taskIDMatchDbObject' ? (item.info?.type ?? type) : type)
  if (tool) return path`/tmTool/${tool.key}/detail/${taskIdOf(item)}/${dayIdOf(item)}`
  return item.userID ? path`/user/detail/${item.userID}` : ''
}

/**
 * The rows end up in one Map, so a spelling listed twice would take the later rule. A type such as
 * `constructor` finds no inherited property there and goes on to `toolEntryRoute`.
 */
const RULES = typeTable<Rule>([
  [['handover'], handoverRoute],
  [['news'], byId('/news/detail/')],
  [['idea'], byId('/ideas/detail/')],
  [['article'], byId('/handbooks/detail/')],
  [['category'], byId('/handbooks?categoryID=')],
  [
    [...TASK_TYPES, ...WALK_TYPES, ...INSPECTION_TYPES],
    (item) => path`/tasks/detail/${taskIdOf(item)}/${dayIdOf(item)}`,
  ],
  [REPAIR_TYPES, (item) => path`/repair/detail/${taskIdOf(item)}/0`],
  [[...GUEST_TYPES, 'guest'], (item) => path`/guest/detail/${taskIdOf(item)}/0`],
  [EVENT_TYPES, (item) => path`/calendar/detail/${taskIdOf(item)}/${dayIdOf(item)}`],
  [['calendar'], () => '/calendar'],
  [['appointmentPool'], (item) => path`/calendar/detail/${toNumber(idOf(item))}/0`],
  [['projectUser', 'user'], (item) => withId('/user/detail/', item.userID ?? item.ID)],
  [['user_blocking'], (item) => withId('/user/detail/', item.info?.blockedUserID)],
  [['qvWork', 'qvWorkGroup'], byId('/housekeeping/detail/')],
  [['workSetting', 'label'], (item) => withId('/housekeeping/detail/', item.workGroupID)],
  [['amAsset'], byId('/assets/detail/')],
  [['qvRoutine'], () => '/housekeeping'],
  [['ppmWork', 'ppmWorkGroup'], byId('/ppm/detail/')],
  [['ppmSettingGroup', 'ppmRoutine'], () => '/ppm'],
  [['moment', 'moments'], momentRoute],
  [['tmTool1Event'], ({ info }) => path`/tmTool/complaints/detail/${info?.taskID ?? 0}/${info?.dayID ?? 0}`],
  [
    [
      'chMessage',
      'Quivora\\Chat\\Entity\\MessageV2',
      'Quivora\\Chat\\Entity\\Message',
      'Quivora\\Chat\\Entity\\ChatMessage',
    ],
    (item) => withId('/chat/', item.chatID),
  ],
  [['chChat', 'Quivora\\Chat\\Entity\\Chat'], (item) => withId('/chat/', item.ID)],
  [['user_moderation'], reportedObjectRoute],
  [['collectiveTask', 'zub', 'backup'], adminNoticeRoute],
])

/** The route of one item; "" when none is known. One that begins with "//" lies outside the app. */
export function getItemURL(item: ItemRef): string {
  return (RULES.get(typeOf(item)) ?? toolEntryRoute)(item)
}

/** Goes straight to the item, without the announcement and the list position of `openActivity`. */
export async function switchToPost(item: ItemRef): Promise<void> {
  const route = getItemURL(item)
  // An empty route and one outside the app both end here without navigation, and the caller isn't
  // told.
  if (route && !route.startsWith('//')) await router.push(route)
}
