/*
 * Holds hand-written guest requests and complaints as sketches for the seed. Both lists are
 * functions, so `hoursAgo` counts from the moment of the call and not from when the module was
 * loaded. Together they show items at different stages: some have no deeds yet, others were
 * accepted, are in process or are done. None of the sketches sets a `type`.
 */
import { GROUP, USER } from '../../hotel/ids'
import { PLACE } from '../../reference/locations'
import { GUEST_TYPE } from '../../reference/typeTrees'
import { COMPLAINT_TYPE } from '../../types/toolTrees'
import { groups, hoursAgo, members, room, type Sketch } from './sketch'

const { manager, reception, attendant, supervisor } = USER

/**
 * The creator is left out here, and the type makes sure of it, because `guestRequests` adds the
 * same one to all. Deeds are pairs of an action and the member who does it, listed in the order in
 * which they happen, such as `accept` before `do`. A sum like `GUEST_TYPE.dining + 3` counts on
 * from a named ID, so it depends on how the type tree is numbered.
 */
const requests = (): Omit<Sketch, 'createrID'>[] => [
  {
    title: 'Iron and board',
    locationID: room(110),
    categoryID: GUEST_TYPE.amenities + 4,
    realRecipients: groups(GROUP.housekeeping),
    createTime: hoursAgo(27),
    deeds: [
      ['accept', attendant],
      ['do', attendant],
    ],
  },
  {
    title: 'Taxi to the airport at 6:15',
    text: '<p>Two guests, four suitcases.</p>',
    locationID: room(208),
    categoryID: GUEST_TYPE.taxi,
    realRecipients: groups(GROUP.frontOffice),
    createTime: hoursAgo(5),
    deeds: [['accept', reception]],
  },
  {
    title: 'Birthday cake with dinner',
    text: '<p>Table at 19:30. No nuts, please.</p>',
    locationID: room(401),
    categoryID: GUEST_TYPE.dining + 3,
    realRecipients: groups(GROUP.service),
    priority: 'high',
    createTime: hoursAgo(3),
  },
  {
    title: 'Late check-out until 14:00',
    locationID: room(302),
    categoryID: GUEST_TYPE.lateCheckOut,
    realRecipients: groups(GROUP.frontOffice),
    priority: 'low',
    createTime: hoursAgo(2),
  },
  {
    title: 'Baby cot before arrival',
    locationID: room(204),
    categoryID: GUEST_TYPE.cot,
    realRecipients: groups(GROUP.housekeeping),
    createTime: hoursAgo(1),
    deeds: [
      ['accept', attendant],
      ['process', attendant],
    ],
  },
  {
    title: 'Two extra towels',
    locationID: room(104),
    categoryID: GUEST_TYPE.towels,
    realRecipients: groups(GROUP.housekeeping),
    createTime: hoursAgo(0.2),
  },
]

/**
 * Every request needs to be accepted, which is why the deeds above begin with `accept`.
 */
export const guestRequests = (): Sketch[] =>
  requests().map((request) => ({ ...request, createrID: reception, options: { needsAcception: true } }))

/**
 * Complaints carry the guest's name in `additionalFields`, and some also a compensation. They have
 * no acceptance step, so their deeds start with `process` or `do`. A third entry in a deed is the
 * text of its result.
 */
export const complaints = (): Sketch[] => [
  {
    title: 'Charged twice for parking',
    createrID: reception,
    realRecipients: members(manager),
    locationID: PLACE.garage,
    categoryID: COMPLAINT_TYPE.billing,
    additionalFields: { guestName: 'Mr Baptiste', compensation: 24 },
    createTime: hoursAgo(100),
    deeds: [['do', manager, '<p>Refunded, with an apology by e-mail.</p>']],
  },
  {
    title: 'Waited 40 minutes for breakfast',
    createrID: reception,
    realRecipients: groups(GROUP.service),
    locationID: PLACE.restaurant,
    categoryID: COMPLAINT_TYPE.waitingTime,
    additionalFields: { guestName: 'The Horvat family' },
    createTime: hoursAgo(28),
  },
  {
    title: 'Room was not ready at check-in',
    createrID: reception,
    realRecipients: members(supervisor),
    locationID: room(311),
    categoryID: COMPLAINT_TYPE.cleanliness,
    additionalFields: { guestName: 'Dr Moreau', compensation: 18 },
    createTime: hoursAgo(21),
    deeds: [['process', supervisor]],
  },
  {
    title: 'Noise from the bar after midnight',
    text: '<p>Second night in a row. The guest would like to change rooms.</p>',
    createrID: reception,
    realRecipients: members(manager),
    locationID: room(102),
    categoryID: COMPLAINT_TYPE.noise,
    priority: 'high',
    additionalFields: { guestName: 'Ms Albrecht' },
    createTime: hoursAgo(4),
  },
]
