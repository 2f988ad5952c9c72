/*
 * Lists sample repair orders for two zubs as sketches, which seedTasks turns into stored items one
 * after another. Both lists are functions, so their relative times are worked out when the seeding
 * runs and not when the module loads. repairs() joins them, city first, and supplies recipients,
 * the resort's zub and the need to accept beneath what a sketch says itself. Within each list the
 * entries run from the oldest to the newest; as addTask gives out tickets in that order, a later
 * report gets a higher number.
 */
import { GROUP, USER, ZUB } from '../../hotel/ids'
import { ASSET } from '../../housekeeping/seed/units'
import { PLACE, roomID } from '../../reference/locations'
import { REPAIR_TYPE, RESORT_OFFSET } from '../../reference/typeTrees'
import { faultOfLift } from '../../types/dataTypes'
import { groups, hoursAgo, inHours, members, onDay, room, type Sketch } from './sketch'

const { manager, reception, technician, attendant, supervisor, dispatcher, outside } = USER

/**
 * Sketches without a zubID land in ZUB.city, the default in seedTasks, and room() builds its IDs
 * for that same zub. Deeds carry no time of their own: add() spreads them evenly between
 * createTime and now. The kettle, 190 hours old with two deeds, is thus accepted about 127 hours
 * ago and done about 63 hours ago. The service lift names a dispatcher, so it shows as inDispatch
 * whatever its recipients' own states are.
 */
const inCity = (): Sketch[] => [
  {
    title: 'Kettle does not heat',
    createrID: attendant,
    locationID: room(108),
    categoryID: REPAIR_TYPE.electrical,
    createTime: hoursAgo(190),
    deeds: [
      ['accept', technician],
      ['do', technician, '<p>Replaced with a new one from the store.</p>'],
    ],
  },
  {
    title: 'Scratches on the desk',
    createrID: supervisor,
    locationID: room(211),
    categoryID: REPAIR_TYPE.furniture,
    priority: 'low',
    createTime: hoursAgo(170),
  },
  {
    title: 'Window handle is broken',
    createrID: attendant,
    locationID: room(309),
    categoryID: REPAIR_TYPE.window,
    createTime: hoursAgo(120),
    deeds: [['accept', technician]],
    parking: {
      state: 'waitingForParts',
      reason: '<p>The handle is ordered and should come within a week.</p>',
    },
  },
  {
    title: 'Guest lift stops below the floor',
    text: '<p>About two centimetres on the third floor. Somebody will trip.</p>',
    createrID: dispatcher,
    realRecipients: members(outside),
    locationID: PLACE.lifts,
    assetID: ASSET.lift,
    categoryID: REPAIR_TYPE.lift,
    customValues: faultOfLift('Guest'),
    priority: 'high',
    deadline: onDay(1, 12),
    options: { needsResult: true, needsEvaluation: true },
    createTime: hoursAgo(50),
    deeds: [['accept', outside]],
  },
  {
    title: 'Treadmill belt slips',
    createrID: reception,
    locationID: PLACE.gym,
    categoryID: REPAIR_TYPE.electrical,
    createTime: hoursAgo(46),
    deeds: [['accept', dispatcher]],
  },
  {
    title: 'Reading lamp flickers',
    createrID: attendant,
    locationID: room(112),
    categoryID: REPAIR_TYPE.light,
    priority: 'low',
    createTime: hoursAgo(29),
  },
  {
    title: 'Tap drips',
    photos: [['Basin', 'bathroom']],
    checklist: 'repair',
    text: '<p>The washbasin, even when it is turned off tightly.</p>',
    createrID: attendant,
    locationID: room(204),
    categoryID: REPAIR_TYPE.drippingTap,
    createTime: hoursAgo(22),
    deeds: [['accept', technician]],
  },
  {
    title: 'Air conditioning does not cool',
    text: '<p>The display shows 27 °C. The guest is out until the evening.</p>',
    createrID: reception,
    locationID: room(307),
    categoryID: REPAIR_TYPE.tooWarm,
    priority: 'high',
    deadline: inHours(-1),
    createTime: hoursAgo(6),
    deeds: [
      ['accept', technician],
      ['process', technician],
    ],
  },
  {
    title: 'Television has no signal',
    createrID: reception,
    locationID: room(105),
    categoryID: REPAIR_TYPE.television,
    createTime: hoursAgo(4),
  },
  {
    title: 'Service lift door closes too fast',
    createrID: supervisor,
    realRecipients: groups(GROUP.contractors),
    dispatcher: members(dispatcher),
    locationID: PLACE.lifts,
    categoryID: REPAIR_TYPE.lift,
    customValues: faultOfLift('Service'),
    priority: 'high',
    createTime: hoursAgo(3),
  },
  {
    title: 'Key card reader does not respond',
    createrID: reception,
    locationID: room(210),
    categoryID: REPAIR_TYPE.doorLock,
    priority: 'high',
    deadline: inHours(2),
    createTime: hoursAgo(1.2),
  },
  {
    title: 'Water stain on the ceiling is spreading',
    photos: [
      ['Above the bed', 'room'],
      ['Bathroom wall', 'bathroom'],
    ],
    text: '<p>Above the bed. Suite 403 lies on top.</p>',
    createrID: supervisor,
    observers: members(manager),
    locationID: room(303),
    categoryID: REPAIR_TYPE.waterDamage,
    priority: 'max',
    options: { finishType: 'coop' },
    createTime: hoursAgo(0.4),
  },
]

/**
 * Categories here are shifted by RESORT_OFFSET, and rooms come from roomID with ZUB.resort,
 * because room() is tied to ZUB.city. The zubID is not in the sketches; repairs() adds it.
 */
const inResort = (): Sketch[] => [
  {
    title: 'Sauna does not reach its temperature',
    createrID: USER.resort,
    locationID: PLACE.sauna,
    categoryID: REPAIR_TYPE.tooCold + RESORT_OFFSET,
    priority: 'high',
    createTime: hoursAgo(18),
  },
  {
    title: 'Shower drains slowly',
    createrID: USER.resort,
    locationID: roomID(ZUB.resort, 302),
    categoryID: REPAIR_TYPE.blockedDrain + RESORT_OFFSET,
    createTime: hoursAgo(8),
  },
]

/**
 * The defaults stand before the spread, so a sketch's own realRecipients win, as for both lifts.
 * Options are merged in a second step because a spread replaces the whole object: the water stain
 * gives only finishType 'coop' and would otherwise lose needsAcception. With that option set,
 * recipients start as pending instead of inProgress.
 */
export const repairs = (): Sketch[] =>
  [
    ...inCity().map((repair) => ({ realRecipients: groups(GROUP.maintenance), ...repair })),
    ...inResort().map((repair) => ({
      zubID: ZUB.resort,
      realRecipients: groups(GROUP.resortMaintenance),
      ...repair,
    })),
  ].map((repair) => ({ ...repair, options: { needsAcception: true, ...repair.options } }))
