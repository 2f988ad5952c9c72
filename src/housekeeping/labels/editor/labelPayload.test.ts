/*
 * Checks the way of a label from its stored record through draftOf and the toggles to payloadOf,
 * along with the messages of problemOf and the limits of isBadWindow. The cases share one stored
 * label, one routine and two room types, and open() makes a new draft for each use. Several cases
 * compare payloads rather than drafts, so they hold the conversions in both directions together.
 */
import { expect, it } from 'vitest'
import type { LabelRecord } from '@/common/housekeeping/setup/labelRecord'
import type { RoutineRecord } from '@/common/housekeeping/setup/setupState'
import { draftOf, toggleActiveRoomTypes, toggleRoutine, type EditLabelOptions } from './labelDraft'
import { isBadWindow, payloadOf, problemOf } from './labelPayload'
import { roomTypesOf } from './roomTypes'

const SCOPE = { zubID: 1, basicSettingsType: 'housekeeping' } as const
const ROUTINES: RoutineRecord[] = [
  { ID: 11, name: 'Cleaning', type: 'housekeeping', enabled: true, followUpID: 0 },
]
/**
 * No type is set, so roomTypesOf does not take the group for an 'all' group and leaves it in.
 */
const group = (ID: number, superSettingGroupID: number, settingCondition: string) => ({
  ID,
  superSettingGroupID,
  name: '',
  routineID: 11,
  activationStatus: 'activated',
  workSettings: [{ settingCondition }],
})
/**
 * Gives room type 5 of kind 'rooms' with groups 51 and 52, and room type 6 of kind 'commonAreas'
 * with group 61.
 */
const ROOM_TYPES = roomTypesOf(
  [group(51, 5, 'stay'), group(52, 5, 'stay'), group(61, 6, 'commonArea')],
  'housekeeping',
)

/**
 * Numbers are strings here, as they may come over the wire. The etd window starts at '0', so the
 * draft has none and the saved options lack it.
 */
const COT: LabelRecord = {
  ID: 4,
  name: 'Cot',
  color: '#112233',
  activationStatus: 'activated',
  activeSettingGroups: ['5'],
  activeRoutines: { 11: { stay: { settingCondition: 'stay', credits: '2.5', checklistID: '9' } } },
  options: {
    repeatStep: '3',
    repeatType: 'stayDays',
    etaStart: '420',
    etaEnd: '660',
    etdStart: '0',
    etdEnd: '600',
  },
}

const open = (options: Partial<EditLabelOptions>) => draftOf({ ...SCOPE, ...options }, ROUTINES, ROOM_TYPES)

it('saves a copy as the label was stored, under another name and without its ID', () => {
  // toEqual takes an undefined property for a missing one, so the undefined ID, role and etd need
  // no mention. Room type 5 comes out as its groups 51 and 52.
  expect(payloadOf(open({ editLabel: COT, makeCopy: true }), SCOPE, ROOM_TYPES)).toEqual({
    ...SCOPE,
    name: 'Cot (copy)',
    color: '#112233',
    defaultCredits: 0,
    priority: null,
    notifyOnManualAssignment: false,
    activeSettingGroups: [51, 52],
    activeRoutines: { 11: { stay: { settingCondition: 'stay', credits: 2.5, checklistID: 9 } } },
    options: { repeatStep: 3, repeatType: 'stayDays', etaStart: 420, etaEnd: 660 },
  })
})

// The kind of room type decides, not just what is stored: the label holds 'stay', yet with room
// type 6 it saves 'commonArea' alone. For maintenance the draft's kind is 'assets', and all four
// conditions are saved although SCOPE says housekeeping.
it.each<[string, Partial<EditLabelOptions>, string[]]>([
  ['a new interval label', { createRole: 'interval' }, ['stay']],
  ['a common-area label', { editLabel: { ...COT, activeSettingGroups: [6] } }, ['commonArea']],
  [
    'a maintenance label',
    { editLabel: COT, basicSettingsType: 'ppm' },
    ['checkin', 'stay', 'checkout', 'commonArea'],
  ],
])('saves the conditions of %s', (_name, options, conditions) => {
  expect(Object.keys(payloadOf(open(options), SCOPE, ROOM_TYPES).activeRoutines[11] ?? {})).toEqual(
    conditions,
  )
})

it("keeps to the role's conditions when the room types change, and tells empty credits from 0", () => {
  // The stored routine has 'stay', which the role "critical" does not keep; neither does the
  // switch to 'rooms' bring it back.
  const draft = open({ editLabel: { ...COT, role: 'critical' } })
  toggleActiveRoomTypes(draft, 'rooms')
  // Null stands for a field that was emptied. It has to reach the payload as null, while the
  // untouched checkout keeps its 0.
  for (const routine of Object.values(draft.activeRoutines)) routine.checkin.credits = null
  const { activeRoutines, activeSettingGroups } = payloadOf(draft, SCOPE, ROOM_TYPES)
  expect(activeSettingGroups).toEqual([51, 52])
  expect(activeRoutines[11]).toEqual({
    checkin: { settingCondition: 'checkin', credits: null, checklistID: '0' },
    checkout: { settingCondition: 'checkout', credits: 0, checklistID: '0' },
  })
})

// Each draft passes the checks before the one it is meant to fail, since problemOf stops at the
// first problem. In the last case the empty list still counts as activated by PMS.
it.each<[Partial<EditLabelOptions>, RegExp]>([
  [{}, /a name and a color/],
  [{ editLabel: { ...COT, activeRoutines: {} } }, /one workflow/],
  [{ editLabel: { ...COT, activeSettingGroups: 'all' }, basicSettingsType: 'ppm' }, /one room type/],
  [{ editLabel: { ...COT, role: 'greenOption', options: { activePMSLabels: [] } } }, /one PMS attribute/],
])('names what is missing (%#)', (options, problem) => {
  expect(problemOf(open(options), ROOM_TYPES)).toMatch(problem)
})

it('refuses a time window from midnight or backwards', () => {
  const windows = [
    { start: 0, end: 660 },
    { start: 700, end: 660 },
    { start: 420, end: 1439 },
  ]
  // 1439 is the last minute allowed, so the third window passes.
  expect(windows.map(isBadWindow)).toEqual([true, true, false])
})

it('has lost nothing of a workflow that was switched off and on again', () => {
  const draft = open({ editLabel: COT })
  const before = payloadOf(draft, SCOPE, ROOM_TYPES)
  // The routine now waits in idleRoutines, which payloadOf does not read.
  toggleRoutine(draft, 11)
  expect(payloadOf(draft, SCOPE, ROOM_TYPES).activeRoutines).toEqual({})
  toggleRoutine(draft, 11)
  expect(payloadOf(draft, SCOPE, ROOM_TYPES)).toEqual(before)
})
