import type { StreamAnswer } from '@/home/stream/useActivityStream'
import type { Api } from '../api'
import { HOUR } from '../clock'
import { hotelOf, memberOf, zubIDsOf } from '../hotel/hotel'
import { itemRef, itemsFor, keyOf, type DemoItem } from '../items/registry'
import type { Happening } from '../notifications/notice'
import { journalOf } from '../notifications/notify'
import { pastOf } from '../notifications/past'
import { pageOf } from '../paging'
import type { Demo } from '../state'
import { seedPast } from './seed'

interface Activity {
  item: DemoItem
  actorID: number
  text: string
  quote?: string
  time: number
}

/** By the start of the item type: what such an item is called, and what creating one is. */
const WORDS: [type: string, noun: string, creating: string][] = [
  ['news', 'a news post', 'wrote'],
  ['idea', 'an idea', 'had'],
  ['handover', 'a handover', 'wrote'],
  ['moment', 'a moment', 'shared'],
  ['task', 'a task', 'created'],
  ['todo', 'a to-do', 'added'],
  ['repair', 'a repair', 'reported'],
  ['guest', 'a guest request', 'took'],
  ['walk', 'a walk', 'planned'],
  ['inspection', 'an inspection', 'planned'],
  ['calendar', 'an appointment', 'planned'],
  ['TOOL', 'a complaint', 'recorded'],
  ['qvWork', 'a room', 'planned'],
  ['ppmWork', 'a maintenance job', 'planned'],
]

/** A notification has named its item and says "this"; the stream says what kind of item it is. */
function toSentence({ itemType }: DemoItem, { actionType, text }: Happening): string {
  const [, noun = 'an entry', creating = 'created'] = WORDS.find(([type]) => itemType.startsWith(type)) ?? []
  if (actionType === 'create') return `${creating} ${noun}`
  return /\bthis\b/.test(text) ? text.replace(/\bthis\b/, noun) : `${text} on ${noun}`
}

/** What has been done to the items that the member may see, before the start and since. */
function itemActivities(demo: Demo, userID: number): Activity[] {
  const items = new Map(itemsFor(demo, userID).map((item) => [keyOf(item), item]))
  return [...pastOf(demo), ...journalOf(demo)].flatMap((happening) => {
    const { actorID, actionType, quote, time, text } = happening
    const item = items.get(keyOf(happening.item))
    // What says "you", such as a reminder or a mention, is for those who were told.
    if (!item || !actorID || /\byou\b/.test(text) || !hotelOf(demo).members.has(actorID)) return []
    return {
      item,
      actorID,
      time,
      text: toSentence(item, happening),
      quote: actionType === 'create' ? item.text : quote,
    }
  })
}

function joinings(demo: Demo, userID: number): Activity[] {
  const zubIDs = zubIDsOf(memberOf(demo, userID))
  return [...hotelOf(demo).members.values()].flatMap((member) => {
    const { ID, name, position = 'a colleague', startDate } = member.record
    const zubID = zubIDsOf(member).find((own) => zubIDs.includes(own))
    const time = Number(startDate) + 9 * HOUR
    if (!zubID || !startDate) return []
    const item = { itemType: 'user', itemID: ID, zubID, title: name, authorID: ID, createTime: time }
    return [{ item, actorID: ID, text: `joined the team as ${position}`, time }]
  })
}

const QUOTE_LENGTH = 90

/** The beginning of what somebody has written. */
function quoted(text = ''): string[] {
  const start = text.length > QUOTE_LENGTH ? `${text.slice(0, QUOTE_LENGTH).replace(/\s+\S*$/, '')} …` : text
  return start ? [`“${start.replace(/\.$/, '')}”`] : []
}

export function streamRoutes(api: Api): void {
  const { demo } = api
  seedPast(demo)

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
    const activities = entries.map(({ ID, item, actorID, text, quote, time }) => {
      const actor = memberOf(demo, actorID).record
      const isAboutActor = item.itemType === 'user'
      return {
        ...itemRef(item),
        ID,
        userID: actorID,
        userPic: actor.image,
        timestamp: time,
        headline: isAboutActor ? item.title : `${item.headline ?? item.title}:`,
        texts: isAboutActor ? [text] : [`${actor.name} ${text}`, ...quoted(quote)],
      }
    })
    return { success: true, activities, ...paging }
  })
}
