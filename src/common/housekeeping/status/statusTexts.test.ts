/*
 * Checks the words for works and rooms against set-ups that a fake server delivers. `load` puts a
 * set-up in place for one owner, and the tests then call the text functions, which read it
 * synchronously from `qvFinishSetup`. That state is shared by the tests, so each one loads what it
 * needs before it expects anything.
 */
import { describe, expect, it } from 'vitest'
import { fakeServer } from '@/core/http/fakeServer'
import { activeLocale } from '@/i18n/activeLocale'
import { createLocaleRecord } from '@/i18n/localeRecord'
import { qvFinishSetup, type SetupOwner } from '../qvFinishSetup'
import { getAvailableHousekeepingStati, translateWorkUnitStatusToText } from './roomStatusTexts'
import { translateSettingConditionToText, translateWorkStatusToText, type WorkLike } from './workStatusTexts'

const owner = { zubID: 5 }

async function load(inspects: boolean, settings: object = {}, of: SetupOwner = owner) {
  // This flag, sent as "1" or "0", is what makes the set-up count as inspecting or not.
  const routines = [{ ID: 2, type: 'inspection', enabled: inspects ? '1' : '0' }]
  const steps = { oneTimeSetupSteps: [], dailySetupSteps: [] }
  fakeServer(() => ({ success: true, ...steps, routines, settings, defaultColors: {} }))
  qvFinishSetup.renew(of)
  await qvFinishSetup.read(of)
}

describe('status texts', () => {
  const inspection = { routineType: 'inspection', previousWorkID: 4 }

  // "done" without inspection is read as an open inspection after a cleaning, hence "Cleaning
  // done". "isRefresh" makes a work extra, but "paused" has no text for extra work and falls back
  // to "Cleaning paused". A `previousWorkID` of 0 means no previous work, which leaves the plain
  // "Open".
  it.each<[WorkLike, boolean, string]>([
    [{ workStatus: 'open' }, true, 'Cleaning pending'],
    [{ workStatus: 'done' }, true, 'Inspection done'],
    [{ workStatus: 'done' }, false, 'Cleaning done'],
    [{ workStatus: 'inspection_pending' }, true, 'Cleaning done'],
    [{ workStatus: 'done', flags: ['miniWork'] }, false, 'Task done'],
    [{ workStatus: 'paused', flags: ['isRefresh'] }, true, 'Cleaning paused'],
    [{ workStatus: 'done', routineType: 'ppm' }, false, 'Done'],
    [{ ...inspection, workStatus: 'open' }, true, 'Cleaning done'],
    [{ ...inspection, workStatus: 'open', previousWorkID: 0 }, true, 'Open'],
    [{ ...inspection, workStatus: 'waiting' }, true, 'Waiting for cleaning'],
    [
      { ...inspection, workStatus: 'waiting', workUnit: { housekeepingStatus: 'clean' } },
      true,
      'Waiting for checkout',
    ],
    [{ workStatus: 'abort' }, true, ''],
  ])('words %j, with inspection %s, as "%s"', async (work, inspects, text) => {
    await load(inspects)
    expect(translateWorkStatusToText(work, owner)).toBe(text)
  })

  // The cases take the steps of the lookup in turn: a matching pair, a closing status, a pair
  // without a row, and flags alone.
  it.each([
    [{ housekeepingStatus: 'inspected', frontOfficeStatus: 'vacant' }, 'Vacant & clean'],
    [{ housekeepingStatus: 'dirty', frontOfficeStatus: 'out_of_order' }, 'Out of order'],
    [{ housekeepingStatus: 'dirty', frontOfficeStatus: 'fo_state_unknown' }, 'Dirty'],
    [{ roomStatus: 'is_shared,dnd,has_arrival' }, 'Shared, Arrival'],
  ])('words the room %j as "%s" without inspection', async (room, text) => {
    await load(false)
    expect(translateWorkUnitStatusToText(room, owner)).toBe(text)
    expect(getAvailableHousekeepingStati(owner)).not.toContain('inspected')
  })

  it('words the work of each zub, and of its maintenance, by their own set-up', async () => {
    await load(true, { wording: { waiting: { housekeeping: 'dueOut' } } })
    await load(false, {}, { zubID: 6 })
    await load(false, {}, { zubID: 5, basicSettingsType: 'ppm' })
    // These works have no routine type, so they are worded as cleaning even under the "ppm"
    // set-up; what differs is the set-up that the owner selects.
    const texts = (of: SetupOwner) =>
      ['done', 'waiting'].map((workStatus) => translateWorkStatusToText({ workStatus }, of))
    expect(texts(owner)).toEqual(['Inspection done', 'Due out'])
    expect(texts({ zubID: 6 })).toEqual(['Cleaning done', 'Waiting for checkout'])
    expect(texts({ ...owner, basicSettingsType: 'ppm' })).toEqual(['Cleaning done', 'Waiting for checkout'])
  })

  it("takes the zub's words, and leaves the fixed ones in English", async () => {
    const housekeeping = { 'Checked-|-': 'Geprüft', 'Pickup-|-': 'Nacharbeit', 'Checkout-|-': 'Abreise' }
    activeLocale.value = createLocaleRecord('xx', () => 0, { housekeeping })
    await load(true, { wording: { done: { housekeeping: 'checked' }, checkout: { default: 'checkoutFix' } } })

    // A finished inspection takes the zub's word for `housekeeping`: "checked" replaces
    // "Inspection done" by "Checked", which the locale then translates.
    expect(translateWorkStatusToText({ ...inspection, workStatus: 'done' }, owner)).toBe('Geprüft')
    expect(translateWorkStatusToText({ workStatus: 'rework' }, owner)).toBe('Nacharbeit')
    // Wording that is passed in comes before the zub's, and "fix" skips the translation
    // "Nacharbeit".
    expect(translateWorkStatusToText({ workStatus: 'rework' }, owner, { default: 'fix' })).toBe('Pickup')
    // "checkoutFix" picks the variant but keeps it English, although the locale has "Abreise" for
    // it.
    expect(translateSettingConditionToText('checkout', owner)).toBe('Checkout')
  })
})
