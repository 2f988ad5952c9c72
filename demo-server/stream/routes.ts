import type { StreamAnswer } from '@/home/stream/useActivityStream'
import type { Api } from '../api'
import { hotelOf, memberOf, zubIDsOf } from '../hotel/hotel'
import { itemRef, itemsFor, type DemoItem } from '../items/registry'
import { journalOf } from '../notifications/notify'
import { pageOf } from '../paging'
import type { Demo } from '../state'

interface Activity {
  item: DemoItem
  actorID: number
  text: string
  time: number
}

/** By the start of the item type, which for an occurrence ends in "Event". */
const creations = Object.entries({
  task: 'created a task',
  repair: 'reported a repair',
  guest: 'took a guest request',
  walk: 'planned a walkthrough',
  inspection: 'planned an inspection',
  tmTool: 'recorded a complaint',
  amAsset: 'added an asset',
})

const keyOf = ({ itemType, itemID }: DemoItem) => `${itemType}-${itemID}`

/** The creation of every item that the member may see, and what has been done to those items since the start. */
function itemActivities(demo: Demo, userID: number): Activity[] {
  const items = new Map(itemsFor(demo, userID).map((item) => [keyOf(item), item]))
  // A series was created once, however many occurrences it has.
  const series = new Map([...items].map(([key, item]) => [item.info?.taskID ?? key, item]))
  const created = [...series.values()].map((item) => ({
    item,
    actorID: item.authorID,
    text: creations.find(([type]) => item.itemType.startsWith(type))?.[1] ?? 'created an entry',
    time: item.createTime,
  }))
  const later = journalOf(demo).flatMap(({ item: told, actorID, actionType, text, time }) => {
    const item = items.get(keyOf(told))
    return item && actorID && actionType !== 'create' ? [{ item, actorID, text, time }] : []
  })
  return [...created, ...later].filter(({ actorID }) => hotelOf(demo).members.has(actorID))
}

function joinings(demo: Demo, userID: number): Activity[] {
  const zubIDs = zubIDsOf(memberOf(demo, userID))
  return [...hotelOf(demo).members.values()].flatMap((member) => {
    const { ID, name, position = 'a colleague', startDate } = member.record
    const zubID = zubIDsOf(member).find((own) => zubIDs.includes(own))
    const time = Number(startDate) + 9 * 3600
    if (!zubID || !startDate) return []
    const item = { itemType: 'user', itemID: ID, zubID, title: name, authorID: ID, createTime: time }
    return [{ item, actorID: ID, text: `joined the team as ${position}`, time }]
  })
}

export function streamRoutes(api: Api): void {
  const { demo } = api

  api.post('activities.json', ({ body, userID }): StreamAnswer => {
    const all = [...itemActivities(demo, userID), ...joinings(demo, userID)]
      .filter(
        ({ actorID, item }) =>
          actorID === body.number('userID', actorID) && item.zubID === body.number('zubID', item.zubID),
      )
      .filter(({ time }) => time <= Date.now() / 1000)
      .sort((a, b) => a.time - b.time)
      // Counted from the oldest, so that an entry keeps its ID when newer ones arrive.
      .map((activity, position) => ({ ...activity, ID: position + 1 }))
      .reverse()
    const { entries, ...paging } = pageOf(all, body)
    const activities = entries.map(({ ID, item, actorID, text, time }) => {
      const actor = memberOf(demo, actorID).record
      return {
        ...itemRef(item),
        ID,
        userID: actorID,
        userPic: actor.image,
        timestamp: time,
        headline: actor.name,
        texts: [text],
        preview: item.itemType === 'user' ? undefined : { title: item.title, text: item.text },
      }
    })
    return { success: true, activities, ...paging }
  })
}
