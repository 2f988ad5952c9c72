/*
 * Pins down three rules of the work list: how work is grouped and ordered in sections, which work
 * is proposed next, and which guest notes are shown. The work is built from wire data through
 * `toWorkGroup`, so the conversion of IDs and reservations is tested along with the rules.
 */
import { expect, it } from 'vitest'
import { toWorkGroup, type WireWorkGroup } from '../works/workWire'
import { guestInfosOf } from './guestFacts'
import { nextWorkOf, sectionsOf } from './sections'
import { LIST_VARIANTS } from './variants'

/**
 * Fills in what a test doesn't care about. `wire` is spread last, so a test can override each
 * default.
 */
const workOf = (wire: Partial<WireWorkGroup>) =>
  toWorkGroup({
    routineType: 'housekeeping',
    workStatus: 'open',
    date: '',
    workUnit: { type: 'location' },
    ...wire,
  })

it("puts the member's sections first, and keeps the server's order inside them", () => {
  // The member's ID comes as '7' and as 7, and nobody as '0' and as null; each pair has to end up
  // in one section. ID 3 stands last, so sorting by ID inside a section would give 3, 4 instead of
  // 4, 3.
  const works = [
    workOf({ ID: 1, userID: '0' }),
    workOf({ ID: 2, userID: '7', routineType: 'inspection' }),
    workOf({ ID: 4, userID: '7' }),
    workOf({ ID: 5, userID: null }),
    workOf({ ID: 3, userID: 7 }),
  ]
  const sections = sectionsOf(works, LIST_VARIANTS.housekeeping.section)
  expect(sections.map(({ text, works }) => [text, ...works.map(({ ID }) => ID)])).toEqual([
    ['Cleaning (mine)', 4, 3],
    ['Inspection (mine)', 2],
    ['Cleaning (all)', 1, 5],
  ])
})

it('proposes own work that can be done now, and what is under way before the rest', () => {
  // The first is the member's own but delayed, the second belongs to nobody; neither may be
  // proposed.
  const blocked = [workOf({ userID: 7, workStatus: 'delay' }), workOf({ userID: 0 })]
  const open = workOf({ userID: 7 })
  const paused = workOf({ userID: 7, workStatus: 'paused' })
  expect(nextWorkOf(blocked, 7)).toBeUndefined()
  expect(nextWorkOf([...blocked, open], 7)).toBe(open)
  // The paused work wins although it stands second, since `nextWorkOf` looks through all work for
  // one status before it tries the next.
  expect(nextWorkOf([open, paused], 7)).toBe(paused)
})

it('shows notes about coming guests, whether the reservation is named or embedded, unless the zub hides them', () => {
  // '31' is a key into `reservations`, while the other two carry their facts themselves. 'Gone'
  // belongs to a checkout and must never turn up.
  const work = workOf({
    reservations: { 31: { custom: { text: 'Cot', guestNotes: 'Allergy' } } },
    works: {
      checkout: { condition: 'checkout', fromUnitStatus: { custom: { text: 'Gone' } } },
      checkin: { condition: 'checkin', fromUnitStatus: '31' },
      stay: { condition: 'stay', fromUnitStatus: { custom: { text: 'Towels' } } },
    },
  })
  expect(guestInfosOf(work, {})).toEqual(['Cot', 'Allergy', 'Towels'])
  expect(guestInfosOf(work, { hideTraces: true })).toEqual(['Allergy'])
  expect(guestInfosOf(work, { hideGuestNotes: true })).toEqual(['Cot', 'Towels'])
})
