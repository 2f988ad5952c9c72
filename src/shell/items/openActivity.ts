import { appHistory } from '@/core/navigation/appHistory'
import { router } from '@/core/navigation/router'
import { Cancellable } from '@/lib/eventBus'
import { path } from '@/lib/path'
import { rootBus } from '@/lib/rootBus'
import { toFlag } from '@/lib/wire'
import { outside } from '@/platform/outside'
import { idOf, typeOf, type ItemRef } from './itemRef'
import { getItemURL } from './itemUrl'

declare module '@/lib/rootBus' {
  interface AppEvents {
    /** A listener that cancels it deals with the item itself. */
    openingActivity: [event: Cancellable, item: ItemRef]
  }
}

interface OpenOptions {
  /** The tap or click that asks for it. */
  event?: MouseEvent
  /** Leaves the current address as it is. */
  keepListPosition?: boolean
  newWindow?: boolean
  /** The current screen is done with: the item takes its place, and those of the screens before it, this many in all. */
  leaving?: number
}

const MIDDLE_BUTTON = 1
const JUST_OPENED_MS = 20_000

let lastOpened: { item: ItemRef; at: number } | undefined

/** The item opened within the last 20 s. Its detail screen asks, to scroll to the comment that it told of. */
export function lastOpenedAcivity(): ItemRef | null {
  return lastOpened && Date.now() - lastOpened.at < JUST_OPENED_MS ? lastOpened.item : null
}

function isMeantForSomethingElse(event: MouseEvent): boolean {
  const isOtherRelease = event.type === 'mouseup' && event.button !== MIDDLE_BUTTON
  const isOnLink = event.target instanceof Element && event.target.closest('a[href]') !== null
  return isOtherRelease || isOnLink || event.defaultPrevented
}

/** Writes the entry into the list's address, so that going back returns to it. */
function noteListPosition(item: ItemRef): void {
  const lastEntry = (item.notificationIDs ?? item.ID)?.toString() || undefined
  appHistory.noteForReturn({ listPos: item.listPos?.toString(), lastEntry })
}

function withOpeningQuery(route: string, item: ItemRef): string {
  const isReport = toFlag(item.reviewReport)
  const pairs = [
    isReport && typeOf(item) === 'moment' && path`reportedMoment=${item.ID ?? item.itemID ?? ''}`,
    isReport && item.commentID && path`reportedComment=${item.commentID}`,
    isReport && path`reportTime=${item.created ?? ''}`,
    item.sort && path`sort=${item.sort}`,
    item.sortFirst && path`sortFirst=${String(item.sortFirst)}`,
  ].filter(Boolean)
  return pairs.length ? `${route}${route.includes('?') ? '&' : '?'}${pairs.join('&')}` : route
}

/** Opens an item's screen, unless a listener of `openingActivity` objects. */
export async function openActivity(
  reference: ItemRef,
  { event, keepListPosition, newWindow, leaving }: OpenOptions = {},
): Promise<void> {
  if (event && isMeantForSomethingElse(event)) return
  const item = { ...reference, itemID: idOf(reference) }
  const opening = new Cancellable()
  rootBus.emit('openingActivity', opening, item)
  if (opening.defaultPrevented) return

  const itemRoute = getItemURL(item)
  if (!itemRoute) return
  if (!keepListPosition) noteListPosition(item)
  lastOpened = { item, at: Date.now() }

  const route = withOpeningQuery(itemRoute, item)
  if (route.startsWith('//')) outside.open(`https:${route}`)
  else if (newWindow || event?.ctrlKey || event?.button === MIDDLE_BUTTON) window.open(`#!${route}`)
  else await (leaving ? appHistory.leaveTo(route, leaving) : router.push(route))
}
