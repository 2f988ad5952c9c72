/*
 * Checks which buttons a work gets for its status, its rights and its settings, and in which
 * order. The cases write the work and the answer in wire form and send them through toWorkDetails,
 * so the reading of the answer is tested along with statusButtonsOf. Most expectations are one
 * line of text, with the primary buttons before the bar and the secondary ones after it. Where
 * text cannot show the difference, the button objects or the steps made from them are compared.
 */
import { expect, it } from 'vitest'
import type { WireLabel } from '@/common/housekeeping/setup/labelRecord'
import type { BasicSettings } from '@/common/housekeeping/setup/setupState'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import type { WireWorkGroup } from '../../works/workWire'
import { toWorkDetails, type DetailsAnswer } from '../detailApi'
import { wireWork } from '../testing'
import { DETAIL_VARIANTS } from '../variants'
import { statusButtonsOf } from './statusButtons'
import { workSteps } from './workSteps'

/**
 * Fields of the answer stand beside the three extra ones; buttonsOf takes those three out and lays
 * the rest over its defaults.
 */
interface Given extends Partial<DetailsAnswer> {
  type?: BasicSettingsType
  settings?: BasicSettings
  needsTag?: boolean
}

/**
 * Without other fields the member has both rights and observes already, which keeps Observe out of
 * the expectations. The answer is spread last, so a case can take a right away again.
 */
function buttonsOf(work: Partial<WireWorkGroup>, given: Given = {}) {
  const { type = 'housekeeping', settings = {}, needsTag = false, ...answer } = given
  const granted = { success: true, canChangeStatus: true, canSetWorkStatus: '1', ownRole: ['observer'] }
  const details = toWorkDetails({ ...granted, work: wireWork(work), ...answer })
  return statusButtonsOf(details, { variant: DETAIL_VARIANTS[type], settings, needsTag })
}

/**
 * An empty list leaves its side of the bar blank, so a work with no buttons at all gives ' | '.
 */
function textsOf(work: Partial<WireWorkGroup>, given?: Given): string {
  const { primary, secondary } = buttonsOf(work, given)
  return [primary, secondary].map((list) => list.map(({ text }) => text).join(', ')).join(' | ')
}

const noStart = { settings: { hideStartCleaningButton: true } }

// Hiding the start turns an open work's only step from 'Start cleaning' into 'Clean', but a needed
// tag brings the start back. A paused work keeps its start even when it is hidden, or nobody could
// resume it.
it.each<[Partial<WireWorkGroup>, Given, string]>([
  [{}, { ownRole: [] }, 'Start cleaning | Observe'],
  [{}, { canSetWorkStatus: '0' }, 'Clean | '],
  [{}, noStart, 'Clean | '],
  [{}, { ...noStart, needsTag: true }, 'Start cleaning | '],
  [{ workStatus: 'in_progress' }, {}, 'Clean, Pause | Abort cleaning'],
  [{ workStatus: 'in_progress' }, { canChangeStatus: false }, 'Pause | '],
  [{ workStatus: 'paused' }, { ...noStart, canChangeStatus: false }, 'Start cleaning | Abort cleaning'],
  [{ workStatus: 'inspection_pending' }, {}, 'Dirty | '],
  [{ workStatus: 'inactive' }, {}, ' | '],
  [{ workStatus: 'no_cleaning' }, {}, ' | '],
  [{ workStatus: 'no_cleaning' }, noStart, 'Clean | '],
  [{ workStatus: 'no_cleaning' }, { ...noStart, type: 'ppm' }, ' | '],
  [{ routineType: 'inspection' }, noStart, 'Start inspecting | '],
  [{ routineType: 'inspection', flags: ['extraWork'] }, noStart, 'Task completed | '],
  [{ routineType: 'ppm', flags: ['extraWork'] }, { type: 'ppm' }, 'Start | '],
])('offers for %j with %j: %s', (work, given, expected) => {
  expect(textsOf(work, given)).toBe(expected)
})

it.each([
  [false, [true, false]],
  [true, [false, false]],
])('lets the next step stand out unless the guests want nobody in the room: %s', (isUnwanted, standsOut) => {
  // A running work offers Clean and Pause, and only the first step can ever stand out, hence one
  // pair of flags for each case.
  const { primary } = buttonsOf({ workStatus: 'in_progress' })
  const steps = workSteps(primary, { needsTag: false, isUnwanted }, () => undefined)
  expect(steps.map(({ isNext }) => isNext)).toEqual(standsOut)
})

it('sends back the work before, once that is finished', () => {
  const after = (workStatus: 'done' | 'paused') =>
    buttonsOf({ previousWork: wireWork({ ID: '9', workStatus }) })
  // The way back is the last primary button and carries the ID of the previous work, 9, not that
  // of the work on show.
  expect(after('done').primary.at(-1)).toMatchObject({ status: 'rework', workID: 9 })
  expect(after('paused').primary).toHaveLength(1)
})

it('puts urgent labels first, and the green option on the reservation only in housekeeping', () => {
  const label = (name: string, more?: Partial<WireLabel>): WireLabel => ({
    ID: 1,
    name,
    color: '#f00',
    activationStatus: 'activated',
    ...more,
  })
  const labels = {
    activateableLabels: [
      label('Cot'),
      label('Dog', { options: { activateButtonText: 'Woof' } }),
      label('Green', { role: 'greenOption' }),
    ],
    deactivateableLabels: [label('Rush', { role: 'rush' })],
  }
  // The server's order Cot, Dog, Green, Rush is reversed to Rush, Green, Dog, Cot. Rush and Green
  // then move to the front as urgent, which leaves Woof, Dog's own text, before Cot.
  expect(textsOf({}, labels)).toBe('Cancel Rush, Green, Start cleaning | Woof, Cot')
  expect(buttonsOf({}, labels).primary[1]).toMatchObject({ isOnReservation: true })

  const ppm = { ...labels, type: 'ppm' } as const
  expect(textsOf({ routineType: 'ppm' }, ppm)).toBe(
    'Deactivate: Rush, Start | Activate: Green, Woof, Activate: Cot',
  )
  expect(buttonsOf({}, ppm).secondary[0]).toMatchObject({ isOnReservation: false })
})
