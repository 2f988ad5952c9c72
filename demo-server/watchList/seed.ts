import type { ListType } from '@/shell/watchList/watchListEntry'
import { dayFromToday, HOUR } from '../clock'
import { itemsFor, type DemoItem, type ItemKey } from '../items/registry'
import { defineState, type Demo } from '../state'

export interface Watched extends ItemKey {
  tags?: string
  notes?: string
  remindTime?: number
}

export interface MemberLists extends Record<ListType, Watched[]> {
  showOptions: Record<ListType, boolean>
}

/** The kinds of item that a member of the demo has put on each list. */
const SEEDED_TYPES = { watchList: ['repair', 'task', 'handover', 'idea'], favList: ['article', 'news'] }

function seedLists(items: DemoItem[]): MemberLists {
  const tomorrow = dayFromToday(1) + 8 * HOUR
  const extras = [
    { tags: 'follow-up', notes: 'Ask about this at the morning meeting.', remindTime: tomorrow },
    { tags: 'follow-up,guests' },
  ]
  // The first that was seeded, so that nothing made since the demo started is on a list by itself.
  const seeded = items.toSorted((a, b) => a.itemID - b.itemID)
  const pick = (types: string[]): Watched[] =>
    types
      .flatMap((type) => seeded.find(({ itemType }) => itemType === type) ?? [])
      .map(({ itemType, itemID }) => ({ itemType, itemID }))
  return {
    watchList: pick(SEEDED_TYPES.watchList).map((key, position) => ({ ...key, ...extras[position] })),
    favList: pick(SEEDED_TYPES.favList),
    showOptions: { watchList: true, favList: false },
  }
}

const listsByMember = defineState(() => new Map<number, MemberLists>())

export function watchListsOf(demo: Demo, userID: number): MemberLists {
  const lists = listsByMember(demo).get(userID) ?? seedLists(itemsFor(demo, userID))
  listsByMember(demo).set(userID, lists)
  return lists
}
