/*
 * Checks which icons flagIconsOf gives for a work's flags and unit, and in which order.
 */
import { expect, it } from 'vitest'
import { flagIconsOf } from './flagIcons'

const room = { roomType: 'room', roomStatus: 'occupied,is_shared' } as const

// Empty flags make a plain room a departure, while missing flags do not, as the last row shows.
// Without a unit, "isDND" gives no icon.
it.each<[Parameters<typeof flagIconsOf>, string[]]>([
  [
    [{ flags: [], workUnit: room }, 'housekeeping'],
    ['hasDeparture', 'is_shared'],
  ],
  [[{ flags: [] }, 'ppm'], []],
  [[{ flags: [], workUnit: { roomType: 'commonArea' } }, 'housekeeping'], []],
  [
    [{ flags: ['hasStayover', 'isRefresh', 'isDND'] }, 'housekeeping'],
    ['stay', 'miniWork'],
  ],
  [
    [{ flags: ['hasArrival', 'isServiceRefused'], workUnit: room }, 'housekeeping', ['green_choice']],
    ['dnd'],
  ],
  [
    [{ workUnit: room }, 'housekeeping', null],
    ['is_shared', 'occupied'],
  ],
])('%j shows %j', (given, icons) => {
  expect(flagIconsOf(...given)).toEqual(icons)
})
