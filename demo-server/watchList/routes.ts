/*
 * Serves a member's watch list and favourites, and adds, removes and shows their entries. Stored
 * entries hold just an item's key with tags, notes and a reminder; title, house and time are
 * looked up in the item registry for each answer, so they follow the item's changes. Adding and
 * removing share `subjectOf`, which finds both the item and the member's lists.
 */
import type { ListType, WireWatchListEntry } from '@/shell/watchList/watchListEntry'
import type { Api, Call } from '../api'
import { findItem, findOccurrence, isSameItem, type DemoItem } from '../items/registry'
import { badRequest, refuse } from '../refusals'
import { watchListsOf, type Watched } from './seed'

/**
 * The name is used as a key of the member's lists, an object that also holds `showOptions`, so
 * other names must not get through.
 */
function toListType(name: string): ListType {
  return name === 'watchList' || name === 'favList' ? name : badRequest(`${name} is no list`)
}

/**
 * An item whose `info` has a `taskID` is one occurrence of a task, and its own ID is then given as
 * `eventID` too.
 */
function toEntry(watched: Watched, item: DemoItem): WireWatchListEntry {
  const { itemType, itemID, zubID, title, createTime, info } = item
  const eventID = info?.taskID ? itemID : undefined
  return {
    ...watched,
    itemType,
    zubID,
    info,
    eventID,
    headline: title,
    objectCreateTime: { int: createTime },
  }
}

export function watchListRoutes(api: Api): void {
  const { demo } = api

  /** An item that has been deleted drops off the lists. */
  const toEntries = (list: Watched[]) =>
    list.flatMap((watched) => {
      // A missing item is left out of the answer only; its stored entry is not touched.
      const item = findItem(demo, watched.itemType, watched.itemID)
      return item ? toEntry(watched, item) : []
    })

  // For 'tm2' the item is found by task and day, with 0 if no day is sent. Other types are found
  // by `id`. Without a `listType` the watch list is meant.
  function subjectOf({ params, body, userID }: Call) {
    const type = params.text('type')
    const item =
      type === 'tm2'
        ? findOccurrence(demo, body.number('taskID'), body.number('dayID', 0))
        : findItem(demo, type, body.number('id'))
    const listType = toListType(body.text('listType', 'watchList'))
    return { item: item ?? refuse('item not found'), listType, lists: watchListsOf(demo, userID) }
  }

  api.get('watchList/get', ({ userID }) => {
    const { watchList, favList, showOptions } = watchListsOf(demo, userID)
    return { success: true, items: toEntries(watchList), favList: toEntries(favList), showOptions }
  })

  api.post('watchList/add/:type', (call) => {
    const { item, listType, lists } = subjectOf(call)
    // Type and ID are taken from the found item, not from the request: a 'tm2' request names a
    // task and a day, while `toEntries` later looks up by the item's own key.
    const watched: Watched = {
      itemType: item.itemType,
      itemID: item.itemID,
      tags: call.body.text('tags', ''),
      notes: call.body.text('notes', ''),
      remindTime: call.body.number('remindTime', 0),
    }
    const position = lists[listType].findIndex((other) => isSameItem(other, item))
    // A new entry goes to the top. One already listed keeps its position but is replaced as a
    // whole, so tags or notes that are not sent again become empty.
    if (position < 0) lists[listType].unshift(watched)
    else lists[listType][position] = watched
    return { success: true, item: toEntry(watched, item) }
  })

  api.post('watchList/remove/:type', (call) => {
    const { item, listType, lists } = subjectOf(call)
    // The filtered array has to be assigned back to the member's lists. Removing an item that is
    // not listed changes nothing and still succeeds.
    lists[listType] = lists[listType].filter((other) => !isSameItem(other, item))
    return { success: true }
  })

  api.post('watchList/showOptions', ({ userID, body }) => {
    watchListsOf(demo, userID).showOptions[toListType(body.text('type'))] = body.flag('showOptions')
    return { success: true }
  })
}
