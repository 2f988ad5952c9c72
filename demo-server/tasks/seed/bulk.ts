/*
 * Makes any number of sketches by going round a short list of templates. Room, priority, age and
 * deadline are computed from the index and not drawn at random, so the same count gives the same
 * mix at every start.
 */
import { GROUP, USER, ZUB } from '../../hotel/ids'
import { ROOM_NUMBERS } from '../../reference/locations'
import { GUEST_TYPE, REPAIR_TYPE, TASK_CATEGORY } from '../../reference/typeTrees'
import { groups, hoursAgo, onDay, room, type Sketch } from './sketch'

const KINDS: [type: string, title: string, categoryID: number, groupID: number][] = [
  ['REPAIR', 'Bulb has blown', REPAIR_TYPE.light, GROUP.maintenance],
  ['TASK', 'Turn the mattress', TASK_CATEGORY.housekeeping, GROUP.housekeeping],
  ['REPAIR', 'Drain is blocked', REPAIR_TYPE.blockedDrain, GROUP.maintenance],
  ['GUEST', 'Extra pillow', GUEST_TYPE.pillow, GROUP.housekeeping],
  ['REPAIR', 'Socket is loose', REPAIR_TYPE.socket, GROUP.maintenance],
  ['TASK', 'Wash the curtains', TASK_CATEGORY.housekeeping, GROUP.housekeeping],
  ['TOOL1', 'Wi-Fi too slow to work', 0, GROUP.frontOffice],
]
/**
 * Repeats set the shares: three in five are normal.
 */
const PRIORITIES = ['normal', 'low', 'normal', 'high', 'normal']

/** Everyday items of all kinds, to fill the lists. */
export function bulk(count: number): Sketch[] {
  const rooms = ROOM_NUMBERS[ZUB.city].flat()
  // Enough whole rounds to cover the count, cut to size below: 10 items need 2 rounds of 7, of
  // which 4 are dropped.
  const rounds = Array.from({ length: Math.ceil(count / KINDS.length) }, () => KINDS)
  // Each item is a quarter of an hour older than the one before. Deadlines of tasks run from 3
  // days ago to 7 days ahead, between 9 and 16 o'clock.
  return rounds
    .flat()
    .slice(0, count)
    .map(([type, title, categoryID, groupID], index) => ({
      type,
      title,
      categoryID,
      createrID: USER.reception,
      realRecipients: groups(groupID),
      locationID: room(rooms[(index * 5) % rooms.length] ?? 101),
      priority: PRIORITIES[index % PRIORITIES.length],
      createTime: hoursAgo(200 + index / 4),
      deadline: type === 'TASK' ? onDay((index % 11) - 3, 9 + (index % 8)) : 0,
    }))
}
