/*
 * Checks how a work's chain, status changes, reservations and labels turn into what the detail
 * screen shows. Most works are written in the server's form and go through toWorkGroup first, so
 * these tests cover the conversion together with the rules that build on it. Several expectations
 * hold only because the conversion has already put changes in order or replaced keys by records.
 */
import { expect, it } from 'vitest'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { fakeServer } from '@/core/http/fakeServer'
import { parseInert } from '@/ui/markup/inert'
import { toWorkGroup, type WireStatusChange, type WireWorkGroup } from '../works/workWire'
import { workChecklistsOf } from './checklists/workChecklists'
import { cleaningRow, maintenanceRow } from './panels/overviewRows'
import { wireWork } from './testing'
import { DETAIL_VARIANTS } from './variants'
import { displayWorkOf, guestNotesOf, reworkResultOf } from './workRules'

/**
 * Takes only the fields that matter to a test; wireWork fills in the others.
 */
const work = (fields: Partial<WireWorkGroup>) => toWorkGroup(wireWork(fields))
const change = (
  createTime: number,
  newStatus: WireStatusChange['newStatus'],
  userID = 7,
  result?: string,
) => ({
  createTime,
  newStatus,
  userID,
  result,
})

// Each row gives the work's fields, the variant and the ID of the work whose status is shown; the
// work itself has ID 1. A finished work gives way to its follow-up, and an unfinished previous
// work goes first, where "inspection_pending" already counts as finished. The last two rows differ
// in the variant only: "extraWork" makes an additional task in housekeeping, which stands for
// itself, but not in ppm, so there the previous work 3 is shown.
it.each<[Partial<WireWorkGroup>, BasicSettingsType, number]>([
  [{ workStatus: 'done', followUpWork: wireWork({ ID: 2 }) }, 'housekeeping', 2],
  [{ followUpWork: wireWork({ ID: 2 }) }, 'housekeeping', 1],
  [{ previousWork: wireWork({ ID: 3 }) }, 'housekeeping', 3],
  [{ previousWork: wireWork({ ID: 3, workStatus: 'inspection_pending' }) }, 'housekeeping', 1],
  [{ previousWork: wireWork({ ID: 3 }), flags: ['extraWork'] }, 'housekeeping', 1],
  [{ previousWork: wireWork({ ID: 3 }), flags: ['extraWork'] }, 'ppm', 3],
])('shows the status of the work that is next (%#)', (fields, type, ID) => {
  expect(displayWorkOf(work(fields), DETAIL_VARIANTS[type]).ID).toBe(ID)
})

it('shows the reason for a rework until the work is done again, in whichever order the changes come', () => {
  // The first argument is the time. reworkResultOf takes the last matching entry of the list, so
  // the changes must be in order of time by then: with the rework (2) given before the done (1),
  // the reason still has to appear. Starting again at 3 is neither a rework nor a finish and
  // leaves the reason in place; the pending inspection at 4 ends it.
  const [done, rework, start] = [change(1, 'done'), change(2, 'rework', 8, 'Hair'), change(3, 'in_progress')]
  const resultOf = (...statusChanges: WireStatusChange[]) => reworkResultOf(work({ statusChanges }))
  expect([resultOf(done, rework), resultOf(rework, done), resultOf(done, rework, start)]).toEqual([
    'Hair',
    'Hair',
    'Hair',
  ])
  expect(resultOf(done, rework, start, change(4, 'inspection_pending'))).toBeUndefined()
})

it('times a cleaning from its first start and maintenance from its latest', () => {
  // Two starts, at 10 and at 30, with a pause between them, so that the first and the latest start
  // differ. User 7 is the default and made the second start.
  const statusChanges = [
    change(10, 'in_progress', 8),
    change(20, 'paused', 8),
    change(30, 'in_progress'),
    change(40, 'done', 9),
  ]
  const done = work({ workStatus: 'done', statusChanges, timeFirstStart: 10, timeLastFinish: 40 })
  expect(cleaningRow(done)).toMatchObject({ startedTime: 10, finishedTime: 40, lastUserID: 9 })
  expect(maintenanceRow(done)).toMatchObject({ startedTime: 30, finishedTime: 40, lastUserID: 9 })
  // A cleaning in progress has no finish time, although the record still carries one, and names
  // user 8 of the first start. A rework shows neither time. toEqual would report a time that was
  // set, while toMatchObject above would let it pass.
  expect(cleaningRow({ ...done, workStatus: 'in_progress' })).toEqual({ startedTime: 10, lastUserID: 8 })
  expect(cleaningRow({ ...done, workStatus: 'rework' })).toEqual({ lastUserID: 7 })
})

it('lists a reservation once, without what the zub hides', () => {
  // Both entries name reservation 4 by its key, so its notes are collected twice: Cot, Late, Cot,
  // Late. Only the first of each kind and text stays, and the setting leaves out "Allergy".
  const shared = work({
    reservations: { 4: { custom: { text: 'Cot', guestNotes: 'Allergy' }, notes: [{ text: 'Late' }] } },
    works: [
      { condition: 'checkin', fromUnitStatus: '4' },
      { condition: 'checkout', fromUnitStatus: '4' },
    ],
  })
  expect(guestNotesOf(shared, { hideGuestNotes: true }).map(({ text }) => text)).toEqual(['Cot', 'Late'])
})

it("keeps the arriving guest's notes beside those of the one who leaves", () => {
  // These reservations stand in the entries themselves and have no ID. The notes differ in kind
  // and text, so both stay, in the order of the works.
  const changeOver = work({
    works: [
      { condition: 'checkout', fromUnitStatus: { custom: { text: 'Taxi at ten' } } },
      { condition: 'checkin', fromUnitStatus: { custom: { guestNotes: 'Allergy' } } },
    ],
  })
  expect(guestNotesOf(changeOver, {}).map(({ text }) => text)).toEqual(['Taxi at ten', 'Allergy'])
})

it('gives a reading the asset that is worked on', () => {
  const boiler = work({
    workUnit: { ID: 1, type: 'asset', objID: 6, asset: { ID: 6, locationID: 0 } },
    works: [{ ID: 11, condition: 'commonArea', checklist: { quests: [{ questType: 'measurement' }] } }],
  })
  // The measurement brings no asset of its own; the 6 comes from the work's unit.
  const [quest] = workChecklistsOf(boiler).flatMap(({ api }) => api.checklist.quests)
  expect(quest).toMatchObject({ meta: { assetID: 6 } })
})

it("puts a label's name before its quests as text, and takes only a colour for its colour", async () => {
  const checklist = { quests: [{ quest: 'Set up' }] }
  // The name holds markup and the colour a second declaration. The name has to come out as
  // readable text, and no image and no style attribute may arise from either.
  const labels = [{ ID: 3, name: '<img src=x>', color: 'red;position:fixed', checklist }]
  fakeServer(() => ({ success: true, oneTimeSetupSteps: [], dailySetupSteps: [], defaultColors: {}, labels }))
  const labelled = work({ works: [{ condition: 'stay', workLabels: [{ labelID: '3' }] }] })
  qvFinishSetup.renew(labelled)
  await qvFinishSetup.read(labelled)

  const [ofLabel] = workChecklistsOf(labelled)
  const shown = parseInert(ofLabel?.api.checklist.quests[0]?.quest ?? '')
  expect(shown.textContent).toBe('<img src=x> Set up')
  expect(shown.querySelector('img, [style]')).toBeNull()
  expect(ofLabel?.api.subject).toMatchObject({ type: 'label', labelID: 3 })
})

it('finds reservations and tasks by their keys, whatever ID the records name', () => {
  // The works come as an object here and are read as a list. Reservation 40 calls itself 7, but
  // the entry refers to it by its key, so the key has to win. Task 9 names no ID and gets one from
  // its key.
  const entry = { ID: 1, condition: 'stay', fromUnitStatus: '40' }
  const { works, reservations, tasks } = work({
    works: { stay: entry },
    reservations: { 40: { ID: 7, custom: { text: 'Allergic to feathers' } } },
    tasks: { 9: { name: 'Check the filter' } },
  })
  expect(works[0]?.fromUnitStatus).toMatchObject({ ID: 40, custom: { text: 'Allergic to feathers' } })
  expect([reservations[0]?.ID, tasks[0]?.ID]).toEqual([40, 9])
})

it('takes the day from its date, which is the same in every time zone', () => {
  // Midnight in a hotel one hour ahead of the local zone, in seconds. The expected day is one hour
  // later, which is local midnight of the same date (the month counts from zero, so 2 is March).
  const hotelMidnight = new Date(2026, 2, 5).getTime() / 1000 - 3600
  expect(work({ date: '05.03.2026', day: hotelMidnight }).day).toBe(hotelMidnight + 3600)
})
