/*
 * Defines the sample checklists that seedChecklist stores by name. Small builders make the quests,
 * one for each kind, and put what is special about a quest into its `meta`. A sample gives only
 * what differs from the defaults that seedChecklist fills in, and that function clones it first,
 * so stored checklists share no objects with these constants.
 */
import type { QuestType, ResponseKind } from '@/tasks/checklist/records'
import { PLACE } from '../reference/locations'
import { REPAIR_TYPE } from '../reference/typeTrees'
import type { NewChecklist, NewQuest } from './store'

/**
 * Sets no ID, so a seeded quest has no predecessor.
 */
const entry = (
  questType: QuestType,
  quest: string,
  response: ResponseKind = 'none',
  meta = {},
): NewQuest => ({
  questType,
  quest,
  response,
  meta,
})

/**
 * Headlines divide the list and take no answer: "departure" has eight entries, but only six count
 * towards completion.
 */
const headline = (text: string) => entry('headline', text)
/**
 * An omitted response or meta arrives as undefined, which makes the defaults of `entry` apply.
 */
const subtask = (text: string, response?: ResponseKind, meta?: object) => entry('quest', text, response, meta)
/**
 * `meta` is spread last, here and in the next two builders, so a caller's key wins over the
 * builder's own.
 */
const checkpoint = (text: string, location: number, meta = {}) =>
  entry('checkpoint', text, 'none', { location, ...meta })
const inspection = (text: string, statusOption: string, meta = {}) =>
  entry('status', text, 'none', { statusOption, ...meta })
/**
 * The step of 1 is a default that `range` overrides: "Cold room" ends up with 0.5, while "Water,
 * m³" keeps 1. Where a bound is missing, seeded answers assume 80 and 84, so the dishwasher's
 * reading becomes 82.
 */
const reading = (text: string, meta = {}) =>
  entry('measurement', text, 'number', { numberStep: '1', ...meta })

/**
 * The numbers are kept as text, so range(0, 4, 0.1) gives "0", "4" and "0.1". Code that calculates
 * with them must convert them first, as plausibleValue does to find the middle, 2.
 */
const range = (min: number, max: number, step = 1) => ({
  numberMin: String(min),
  numberMax: String(max),
  numberStep: String(step),
})

/**
 * Settings for inspections that can lead to a repair entry. The two walks pass "checkpoint" as the
 * location option, since their inspections follow checkpoints; the other lists keep "task".
 */
const repairOf = (type: number, locationOption = 'task') => ({
  createEntry: 'repair',
  typeOption: 'custom',
  type,
  locationOption,
})

/**
 * `satisfies` checks every sample but keeps the exact keys, which a type annotation would widen to
 * string. Only `quests` is compulsory. The order of the quests matters, because storeChecklist
 * derives their positions from it and seedAnswers ticks them off from the top.
 */
export const samples = {
  repair: {
    quests: [
      subtask('Shut off the water'),
      subtask('Replace the worn part', 'optional'),
      subtask('Cause', 'select', {
        selectOptions: ['Limescale', 'Worn seal', 'Damaged by a guest', 'Other'],
      }),
      subtask('Run the water for two minutes and check for leaks'),
      subtask('Leave the bathroom clean and dry'),
    ],
  },
  walk: {
    fixedOrder: true,
    quests: [
      checkpoint('Main entrance', PLACE.lobby, { nfcRequired: true, nfcID: '4:1a:2b:3c' }),
      subtask('Side doors are locked'),
      checkpoint('Back door', PLACE.kitchen, { tagRequired: true, smartTagID: 'kitchen-door' }),
      inspection('Stoves and fryers are off', 'y/n'),
      checkpoint('Control panel', PLACE.boilerRoom, { tagRequired: true, smartTagID: 'boiler-panel' }),
      subtask('Boiler pressure in bar', 'number', range(0, 4, 0.1)),
      checkpoint('Ramp', PLACE.garage),
      inspection('Emergency lighting', 'o/n', repairOf(REPAIR_TYPE.light, 'checkpoint')),
    ],
  },
  // Its tags have yet to be set up.
  fireWalk: {
    quests: [
      checkpoint('Fire alarm panel', PLACE.reception, { tagRequired: true }),
      inspection('No fault is shown', 'y/n', { createEntry: 'task' }),
      checkpoint('Emergency exit', PLACE.conferenceRoom, { nfcRequired: true }),
      inspection('The fire door closes by itself', 'o/n', repairOf(REPAIR_TYPE.doorLock, 'checkpoint')),
      checkpoint('Extinguishers', PLACE.garage, { tagRequired: true }),
      inspection('All are sealed and in date', 'y/n/a'),
    ],
  },
  inspection: {
    quests: [
      headline('Bedroom'),
      inspection('Bed and linen are spotless', 'y/n', { createEntry: 'task', locationOption: 'task' }),
      inspection('Lamps work', 'o/n', repairOf(REPAIR_TYPE.light)),
      inspection('Balcony door locks', 'o/n/a', repairOf(REPAIR_TYPE.doorLock)),
      headline('Bathroom'),
      inspection('Drains run freely', 'o/n', repairOf(REPAIR_TYPE.blockedDrain)),
      subtask('What would a guest notice first?', 'required'),
    ],
  },
  meters: { quests: [reading('Water, m³', { numberMin: '0' }), reading('Power, kWh', { numberMin: '0' })] },
  briefing: { quests: [subtask('Read the instructions'), subtask('Walk to the new assembly point once')] },
  service: {
    quests: [
      inspection('No leaks, noise or damage', 'o/n', { createEntry: 'repair', locationOption: 'task' }),
      subtask('Clean and test', 'optional'),
      subtask('Sign the service card'),
    ],
  },
  measurement: {
    flags: ['haccpTimeLimit'],
    quests: [
      headline('Temperatures in °C'),
      reading('Cold room', range(-2, 12, 0.5)),
      reading('Freezer', range(-30, 0)),
      reading('Dishwasher, final rinse'),
      inspection('All food is labelled and dated', 'y/n'),
    ],
  },
  routine: {
    quests: [
      subtask('Total in the till', 'required'),
      subtask('Compare with the shift report', 'optional'),
      subtask('Lock the safe'),
    ],
  },
  departure: {
    quests: [
      headline('Bedroom'),
      subtask('Air the room and strip the bed'),
      subtask('Look for things left behind', 'optional'),
      subtask('Make the bed, dust and vacuum'),
      inspection('Lamps and television work', 'o/n', repairOf(REPAIR_TYPE.electrical)),
      headline('Bathroom'),
      subtask('Clean shower, basin and toilet'),
      subtask('Replace towels and amenities'),
    ],
  },
  stayover: {
    quests: [subtask('Make the bed'), subtask('Empty the bins'), subtask('Replace the towels on the floor')],
  },
  cot: { quests: [subtask('Set up the cot and check its locks')] },
  roomCheck: {
    quests: [
      inspection('Bed and linen', 'o/n'),
      inspection('Bathroom', 'o/n'),
      inspection('Minibar is stocked', 'y/n/a'),
    ],
  },
} satisfies Record<string, Partial<NewChecklist> & Pick<NewChecklist, 'quests'>>

/**
 * Follows the keys above, so a new sample can be seeded at once and a misspelt name fails to
 * compile.
 */
export type SampleName = keyof typeof samples
