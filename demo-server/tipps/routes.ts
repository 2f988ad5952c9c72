/*
 * Serves tips and update notices to the members they are meant for, and remembers for each member
 * when an entry was first opened and whether it was noticed. The routes go through tippsFor, so an
 * entry meant for others is filtered out or reported as not found. Views and notices are written
 * into the stored entries themselves, and toWire reduces them to the asking member's own values.
 */
import type { Api } from '../api'
import { dayFromToday, now } from '../clock'
import { USER } from '../hotel/ids'
import { refuse } from '../refusals'
import { defineState } from '../state'

interface DemoTipp {
  ID: number
  title: string
  text: string
  important: 0 | 1
  update: boolean
  createTime: number
  forIDs: number[]
  /**
   * First opening by user ID; a member without a key has not opened the entry yet.
   */
  viewTimes: Record<number, number>
  noticedBy: Set<number>
}

/**
 * The defaults come before the spread, so `important` can be overridden. daysAgo is taken out
 * first and only serves to work out createTime.
 */
const tipp = (
  ID: number,
  title: string,
  text: string,
  { daysAgo, ...more }: { daysAgo: number; update: boolean; important?: 1; forIDs: number[] },
): DemoTipp => ({
  ID,
  title,
  text,
  important: 0,
  viewTimes: {},
  noticedBy: new Set(),
  ...more,
  createTime: dayFromToday(-daysAgo),
})

const tippsOf = defineState(() => [
  tipp(
    1,
    'Guest requests move to a new server tonight',
    '<p>Between 2:00 and 2:30 new guest requests are kept on your phone and sent afterwards.</p><p>There is nothing you have to do.</p>',
    { daysAgo: 1, update: true, important: 1, forIDs: [USER.resort] },
  ),
  tipp(
    2,
    'Your house at a glance',
    '<p>The new <b>dashboard</b> shows what is open, what is done and where it piles up. Tap a bar to see its entries.</p>',
    { daysAgo: 3, update: true, forIDs: [USER.manager, USER.resort] },
  ),
  tipp(3, 'Swipe less, search more', '<p>A room number in the search finds everything about that room.</p>', {
    daysAgo: 40,
    update: false,
    forIDs: [USER.manager, USER.resort],
  }),
])

export function tippsRoutes(api: Api): void {
  const tippsFor = (userID: number) => tippsOf(api.demo).filter(({ forIDs }) => forIDs.includes(userID))
  // Takes out the recipients and the records of other members. The noticed flag goes out as 0 or
  // 1, and viewTime is null until the entry is opened.
  const toWire = ({ forIDs: _, viewTimes, noticedBy, ...entry }: DemoTipp, userID: number) => ({
    ...entry,
    ignore: Number(noticedBy.has(userID)),
    viewTime: viewTimes[userID] ?? null,
  })

  api.post('tipps/getList', ({ body, userID }) => {
    const isUpdate = body.oneOf('type', ['tipps', 'update']) === 'update'
    // An entry belongs to exactly one of the two lists. Noticed ones stay in it unless
    // onlyUnignored is set.
    const items = tippsFor(userID).filter(
      ({ update, noticedBy }) =>
        update === isUpdate && !(body.flag('onlyUnignored') && noticedBy.has(userID)),
    )
    return { success: true, items: items.map((entry) => toWire(entry, userID)) }
  })

  const find = (userID: number, wanted: number) =>
    tippsFor(userID).find(({ ID }) => ID === wanted) ?? refuse('tip not found')

  api.post('tipps/getByID', ({ body, userID }) => {
    const entry = find(userID, body.number('tippID'))
    // Only the first opening sets the time; later ones leave it as it is.
    entry.viewTimes[userID] ??= now()
    return { success: true, currentTipp: toWire(entry, userID) }
  })

  api.post('tipps/noticed', ({ body, userID }) => {
    find(userID, body.number('itemID')).noticedBy.add(userID)
    return { success: true }
  })
}
