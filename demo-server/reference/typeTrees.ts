/*
 * Seeds the trees of task categories, repair types and guest request types for both hotels. Each
 * seed describes its tree once, with the city's IDs, and `forEachHotel` builds it per hotel and
 * shifts the IDs by that hotel's offset. Group IDs inside the fields are not shifted, so a builder
 * takes them from the `staff` it is given. The constants name single nodes and must agree with the
 * order of the leaves passed to `branch`.
 */
import type { WireTypeFields } from '@/core/reference/typeNode'
import { GROUP, USER, ZUB } from '../hotel/ids'
import { branch, node, type DemoForest, type DemoNode } from './tree'

type Fields = WireTypeFields

/** The city hotel's nodes that other seeds refer to. The resort's counterpart has the ID plus `RESORT_OFFSET`. */
export const TASK_CATEGORY = {
  root: 3000,
  general: 3010,
  frontOffice: 3020,
  housekeeping: 3030,
  safety: 3040,
  events: 3050,
} as const

/**
 * The leaves here are positions in the lists of `seedRepairTypes`: "Toilet" stands third under
 * 4010 and is therefore 4013. Reordering those lists silently gives these names to other types.
 * Leaves such as "Noisy fan", 4033, have no constant.
 */
export const REPAIR_TYPE = {
  root: 4000,
  plumbing: 4010,
  drippingTap: 4011,
  blockedDrain: 4012,
  toilet: 4013,
  noHotWater: 4014,
  electrical: 4020,
  light: 4021,
  socket: 4022,
  television: 4023,
  wifi: 4024,
  climate: 4030,
  tooWarm: 4031,
  tooCold: 4032,
  furniture: 4040,
  doorLock: 4041,
  window: 4042,
  lift: 4050,
  waterDamage: 4060,
} as const

/**
 * Tied to `seedGuestRequestTypes` in the same way: "Taxi" is the fourth leaf of 5020, so 5024.
 */
export const GUEST_TYPE = {
  root: 5000,
  amenities: 5010,
  towels: 5011,
  pillow: 5012,
  cot: 5013,
  service: 5020,
  wakeUpCall: 5021,
  lateCheckOut: 5022,
  luggage: 5023,
  taxi: 5024,
  dining: 5030,
} as const

/**
 * Big enough to clear the city's IDs, which end at 4060 among the repair types, and small enough
 * to stay below the next root: the resort's repair types run from 4500 to 4560.
 */
export const RESORT_OFFSET = 500

/**
 * A set of recipients or observers made up of groups alone, with no single members.
 */
const groups = (...IDs: number[]) => ({ user: [], groups: IDs })
/**
 * Shared by several nodes. Those that differ spread it into a new object, which leaves this one as
 * it is.
 */
const plainConfig = {
  needsAcception: 1,
  recipientEdit: 0,
  recipientDiscard: 0,
  needsEvaluation: 0,
  needsResult: 0,
  finishType: 1,
}

/**
 * Both entries need the same `staff` keys, because the builders use them without knowing which
 * hotel they are building.
 */
const hotels = [
  {
    zubID: ZUB.city,
    name: 'Hotel Lindenkai',
    offset: 0,
    staff: {
      maintenance: GROUP.maintenance,
      housekeeping: GROUP.housekeeping,
      frontOffice: GROUP.frontOffice,
      service: GROUP.service,
      management: GROUP.management,
    },
  },
  {
    zubID: ZUB.resort,
    name: 'Silberbucht Resort',
    offset: RESORT_OFFSET,
    staff: {
      maintenance: GROUP.resortMaintenance,
      housekeeping: GROUP.resortHousekeeping,
      frontOffice: GROUP.resortFrontOffice,
      service: GROUP.resortService,
      management: GROUP.resortManagement,
    },
  },
]

type Hotel = (typeof hotels)[number]

/**
 * `build` runs once per hotel, so names and staff can differ while the IDs it writes are the
 * city's.
 */
function forEachHotel(build: (hotel: Hotel) => DemoNode<Fields>): DemoForest<Fields> {
  // Copies the node and everything below it with new IDs: 4011 becomes 4511 in the resort and
  // stays 4011 in the city, where the offset is 0. `fields` is carried over as the same object, so
  // an ID placed in there must already be right for the hotel.
  const shift = (from: DemoNode<Fields>, by: number): DemoNode<Fields> => ({
    ...from,
    ID: from.ID + by,
    children: from.children.map((child) => shift(child, by)),
  })
  return new Map(hotels.map((hotel) => [hotel.zubID, shift(build(hotel), hotel.offset)]))
}

/**
 * These nodes carry no fields, so the two trees differ only in IDs and the root's name. "Linen" is
 * 3032 in the city and 3532 in the resort.
 */
export const seedTaskCategories = () =>
  forEachHotel(({ name }) =>
    node(TASK_CATEGORY.root, name, [
      node(TASK_CATEGORY.general, 'General'),
      branch(TASK_CATEGORY.frontOffice, 'Front office', ['Arrivals', 'Billing', 'Night audit']),
      branch(TASK_CATEGORY.housekeeping, 'Housekeeping', ['Deep cleaning', 'Linen', 'Lost and found']),
      branch(TASK_CATEGORY.safety, 'Safety and hygiene', ['Fire safety', 'Food hygiene']),
      node(TASK_CATEGORY.events, 'Events'),
    ]),
  )

/**
 * The root holds the defaults, with maintenance as recipient, and a node below states only what
 * differs. Nothing is merged here or in `toWire`: a leaf without fields is sent without them. The
 * lift gets its dispatcher and contractors in the city alone, since spreading `false` adds no keys
 * in the resort. Water damage turns off the parent's escalations and brings its own after 30
 * minutes.
 */
export const seedRepairTypes = () =>
  forEachHotel(({ zubID, name, staff }) =>
    node<Fields>(
      REPAIR_TYPE.root,
      name,
      [
        branch(REPAIR_TYPE.plumbing, 'Plumbing', ['Dripping tap', 'Blocked drain', 'Toilet', 'No hot water']),
        branch(REPAIR_TYPE.electrical, 'Electrical', ['Light', 'Socket', 'Television', 'Wi-Fi']),
        branch<Fields>(
          REPAIR_TYPE.climate,
          'Heating and air conditioning',
          ['Too warm', 'Too cold', 'Noisy fan'],
          {
            isDescriptionSet: 1,
            description: '<p>Temperature on the display:</p><p>Is the guest in the room?</p>',
          },
        ),
        branch(REPAIR_TYPE.furniture, 'Doors, windows and furniture', [
          'Door lock',
          'Window',
          'Curtain',
          'Safe',
        ]),
        node<Fields>(REPAIR_TYPE.lift, 'Lift', [], {
          priority: 'high',
          config: { ...plainConfig, needsResult: 1, needsEvaluation: 1 },
          ...(zubID === ZUB.city && {
            dispatcher: { user: [USER.dispatcher], groups: [] },
            defaultRecipients: groups(GROUP.contractors),
          }),
        }),
        node<Fields>(REPAIR_TYPE.waterDamage, 'Water damage', [], {
          priority: 'max',
          config: { ...plainConfig, finishType: 2 },
          defaultObservers: groups(staff.management),
          useParentEscalations: false,
          escalationSettings: [
            {
              escalationMinutes: 30,
              escalationType: 'createTime',
              toCreator: true,
              toRecipients: true,
              toSubscribers: true,
            },
          ],
        }),
      ],
      {
        type: 'repair',
        isPublic: '1',
        priority: 'normal',
        config: plainConfig,
        defaultRecipients: groups(staff.maintenance),
      },
    ),
  )

/**
 * The front office is the recipient on the root. Amenities name housekeeping and dining names
 * service, while "Guest services" states no recipients of its own.
 */
export const seedGuestRequestTypes = () =>
  forEachHotel(({ name, staff }) =>
    node<Fields>(
      GUEST_TYPE.root,
      name,
      [
        branch<Fields>(
          GUEST_TYPE.amenities,
          'Amenities',
          ['Extra towels', 'Extra pillow', 'Baby cot', 'Iron and board'],
          {
            defaultRecipients: groups(staff.housekeeping),
          },
        ),
        branch(GUEST_TYPE.service, 'Guest services', ['Wake-up call', 'Late check-out', 'Luggage', 'Taxi']),
        branch<Fields>(
          GUEST_TYPE.dining,
          'Food and drink',
          ['Room service', 'Table reservation', 'Birthday cake'],
          {
            priority: 'high',
            defaultRecipients: groups(staff.service),
          },
        ),
      ],
      { type: 'guest', isPublic: '1', config: plainConfig, defaultRecipients: groups(staff.frontOffice) },
    ),
  )
