/*
 * Holds a table of stays by zub, floor and room, and answers for a unit and a day which stay
 * applies. Short builders make the entries, with common details spread in. The table describes
 * today; stayOf derives other days by moving along the floor. The planning of cleanings turns a
 * stay's conditions into entries of the work, and its reached value decides which status changes
 * are then played through.
 */
import type { SettingCondition, WorkStatus } from '@/common/housekeeping/status/statuses'
import { ZUB } from '../../hotel/ids'
import type { DemoUnit } from '../model'
import { LABEL } from './setup'

/** Who sleeps, arrives and leaves in a room, and how far today's work in it has come. */
export interface Stay {
  /**
   * Their order counts: labels, text and guest notes go to the entry of the last condition. With
   * checkout before checkin, they belong to the guest who arrives.
   */
  conditions: SettingCondition[]
  /**
   * Left out for work not yet begun. 'cleaned' ends with the cleaning done, 'inspected' also
   * completes its inspection, and 'rework' sends the finished cleaning back. 'in_progress' stays
   * unfinished only on the last begun work of a member; an earlier one is completed.
   */
  reached?: 'inspected' | 'cleaned' | 'rework' | 'in_progress'
  /**
   * The status the work is created with, 'open' if left out. 'delay' also flags the room as do not
   * disturb, and 'waiting' counts it as occupied although its guest is to leave.
   */
  status?: WorkStatus
  /**
   * Numbers from LABEL, without the zub. They become label IDs when the work is planned, so both
   * hotels can use the same constants.
   */
  labels?: number[]
  text?: string
  guestNotes?: string
}

/**
 * The builders set the conditions themselves. Leaving them out here keeps details, which are
 * spread last, from overriding them.
 */
type Details = Omit<Stay, 'conditions'>

const stays = (details: Details = {}): Stay => ({ conditions: ['stay'], ...details })
const leaves = (details: Details = {}): Stay => ({ conditions: ['checkout'], ...details })
/** One guest leaves, and the next arrives. */
const changes = (details: Details = {}): Stay => ({ conditions: ['checkout', 'checkin'], ...details })

const inspected = { reached: 'inspected' } as const
const cleaned = { reached: 'cleaned' } as const
const begun = { reached: 'in_progress' } as const
const doNotDisturb = { status: 'delay' } as const
/**
 * Brings its own labels. Spread together with another labels list, the later of the two replaces
 * the earlier.
 */
const notYetLeft = { status: 'waiting', labels: [LABEL.late] } as const satisfies Partial<Stay>

/** Today's rooms, floor by floor. */
const FLOORS: Record<number, Stay[][]> = {
  [ZUB.city]: [
    [
      leaves(inspected),
      stays({ ...inspected, labels: [LABEL.linen] }),
      stays({ ...doNotDisturb, guestNotes: 'Works nights, please clean after three' }),
      stays(inspected),
      changes(cleaned),
      changes({ ...begun, labels: [LABEL.early] }),
      stays(),
      stays({ labels: [LABEL.green] }),
      leaves(),
      changes({ text: 'Twin beds, please' }),
      stays({ labels: [LABEL.linen] }),
      leaves(notYetLeft),
    ],
    [
      changes(inspected),
      stays(cleaned),
      leaves({ reached: 'rework' }),
      changes({ labels: [LABEL.early, LABEL.cot], text: 'Cot next to the window, please' }),
      stays({ ...begun, labels: [LABEL.linen] }),
      stays(doNotDisturb),
      stays({ labels: [LABEL.vip], guestNotes: 'Allergic to feathers' }),
      leaves(notYetLeft),
      changes({ labels: [LABEL.rush] }),
      stays(),
      leaves(),
      stays({ labels: [LABEL.linen] }),
    ],
    [
      stays(inspected),
      leaves(notYetLeft),
      changes(cleaned),
      stays({ ...begun, guestNotes: 'Travels with a small dog' }),
      stays(),
      leaves(),
      stays(),
      stays({ labels: [LABEL.linen] }),
      stays(doNotDisturb),
      stays({ labels: [LABEL.green] }),
      changes({ labels: [LABEL.early], text: 'Adjoining room to 312' }),
      changes({ text: 'Adjoining room to 311' }),
    ],
    [
      stays(inspected),
      changes({ ...begun, labels: [LABEL.vip], text: 'White tulips, no lilies' }),
      leaves(),
      stays({ guestNotes: 'Two extra pillows' }),
      stays({ labels: [LABEL.linen] }),
      leaves(),
    ],
  ],
  [ZUB.resort]: [
    [
      stays(cleaned),
      changes({ ...cleaned, labels: [LABEL.cot] }),
      stays(),
      stays(begun),
      stays({ labels: [LABEL.green] }),
      leaves(),
      stays(doNotDisturb),
      changes({ text: 'Ground floor, with a walking frame' }),
      stays({ labels: [LABEL.linen] }),
      stays(),
    ],
    [
      leaves(cleaned),
      stays(cleaned),
      stays(cleaned),
      changes({ ...begun, labels: [LABEL.rush] }),
      stays({ guestNotes: 'No scented products' }),
      stays(),
      leaves(notYetLeft),
      stays({ labels: [LABEL.linen] }),
      changes(),
      stays(doNotDisturb),
    ],
    [
      stays({ ...cleaned, labels: [LABEL.linen] }),
      changes({ ...begun, text: 'Honeymoon: rose petals are at the front desk' }),
      stays(),
      leaves(),
      stays(),
      changes({ labels: [LABEL.early] }),
    ],
  ],
}

/** The day before all is done, and the day after nothing is begun. Then each room stands as its neighbour does today. */
export function stayOf(unit: DemoUnit, daysFromToday: number): Stay {
  // Applies to every unit of a past day. Where a cleaning has no inspection, 'inspected' ends like
  // 'cleaned'.
  const reached = daysFromToday < 0 ? 'inspected' : undefined
  // The hundreds digit is the floor, counted from 1: room 212 gives 2 and so index 1. A floor that
  // is not in the table gives undefined, and the unit falls through to the common area below.
  const floor = FLOORS[unit.zubID]?.[Math.floor((unit.objID % 1000) / 100) - 1]
  // Room 212 stands at index 11 of 12; tomorrow that is 12 % 12 = 0, the stay of 201. Yesterday,
  // room 201 gets -1, which at() reads from the end as the stay of 212. Plain indexing would find
  // nothing there.
  const stay = unit.roomType === 'room' && floor?.at(((unit.objID % 100) - 1 + daysFromToday) % floor.length)
  if (!stay) return { conditions: ['commonArea'], reached }
  // On other days the status, the text and the guest notes are dropped, so a room that is delayed
  // or waiting today starts there as open.
  return daysFromToday === 0 ? stay : { conditions: stay.conditions, labels: stay.labels, reached }
}
