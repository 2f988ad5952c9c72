/*
 * Pins the rules for assets from lookup to report: what is sent when one is saved, when the form
 * finds a fault, how ranges and axes are cut, how import rows are judged and which filters fall
 * away. Most cases call plain functions; those that send requests get their answers from
 * `fakeServer`, which also hands back the requests made. The form cases share the `meter` record
 * and vary it through `edited`. Dates are built in local time, with months counted from 0.
 */
import { describe, expect, it, vi } from 'vitest'
import type { CounterType } from '@/common/assets/assetConfiguration'
import { assetManagementApi } from '@/common/assets/assetManagementApi'
import { toAsset } from '@/common/assets/assetRecord'
import { fakeServer } from '@/core/http/fakeServer'
import { meansNotFound } from '@/core/http/meansNotFound'
import { loadCustomFields } from '@/tasks/fields/dataTypes/customFields'
import { report } from '@/tasks/pdf/report'
import { dialogs } from '@/ui/dialogs/dialogs'
import { boundsOf } from './detail/dateRanges'
import { counterChoice, toForm, type AssetForm } from './form/assetForm'
import { saveBodyOf } from './form/saveBody'
import { errorsOf, isMissing } from './form/validation'
import { reviewOf } from './import/review'
import { adjustFilters } from './list/assetBar'
import { scheduleAssetReport } from './list/scheduleAssetReport'
import { measurementApi } from './measurements/measurementApi'
import { calendarWeek, ticksOf } from './measurements/timeAxis'

/**
 * Numbers and flags are strings here, as on the wire, and `toAsset` converts them. The reading '0'
 * and the date '0000-00-00' are deliberate edge values: the first must survive as a real reading,
 * the second must end as no date. The save and form cases expect these very values, so a change
 * here shifts them.
 */
const meter = toAsset({
  ID: '7',
  zubID: '2',
  name: 'Meter',
  assetTypeID: '30',
  status: ['inUse'],
  locationID: '12',
  meta: { locExtra: 'Left wall' },
  purchaseCost: '99.5',
  purchaseDate: '03.02.2024',
  endOfLife: '0000-00-00',
  counterType: 'water',
  counterTypeUnitID: '1',
  counterValue: '0',
  counterFactor: '10',
  decimalCount: '2',
  disableShrinkingValues: '1',
})

// The inner brackets are the argument list of a case, so [[]] passes one empty list. The answer
// says success each time; the failure has to come from the empty assets.
it.each([[null], [[]], [{}]])('finds no asset in %j', async (assets) => {
  fakeServer(() => ({ success: true, assets }))
  const failure: unknown = await assetManagementApi.getAssetDetail(7).catch((reason: unknown) => reason)
  expect(meansNotFound(failure)).toBe(true)
})

it('asks for the readings of whole days', async () => {
  const requests = fakeServer(() => ({ success: true, measurements: [] }))
  // Seconds, not milliseconds. The month 2 is March.
  const at = (...time: [number, number, number, number, number, number]) => new Date(...time).getTime() / 1000
  await measurementApi.getMeasurements(7, {
    periodStart: at(2026, 2, 5, 14, 30, 0),
    periodEnd: at(2026, 2, 6, 14, 30, 0),
  })
  // Open bounds are left out of the body. In the call before, 14:30 on 5 March moves back to
  // 00:00:00 and 14:30 on 6 March moves on to 23:59:59, so both days count in full.
  await measurementApi.getMeasurements(7, { periodStart: null, periodEnd: null })
  expect(requests.map(({ body }) => body)).toEqual([
    { assetID: 7, periodStart: at(2026, 2, 5, 0, 0, 0), periodEnd: at(2026, 2, 6, 23, 59, 59) },
    { assetID: 7 },
  ])
})

/**
 * `water` and `heat` differ in hasConsumption and share no unit ID. The same missing counterValue
 * is a fault for the first and none for the second, and a unit left over from the other type is
 * easy to spot.
 */
const water: CounterType = {
  key: 'water',
  label: '',
  hasConsumption: true,
  units: [
    { ID: 1, label: 'l' },
    { ID: 2, label: 'hl' },
  ],
}
const heat: CounterType = { key: 'heat', label: '', hasConsumption: false, units: [{ ID: 5, label: '°C' }] }
/**
 * Builds a fresh form on each call, so changes in one case do not reach the next.
 */
const edited = (changes: Partial<AssetForm>) => ({ ...toForm(meter, 'edit'), ...changes })

describe('the save request', () => {
  it('names an existing asset, with its dates, both places and a meter that starts at 0', () => {
    const body = saveBodyOf(edited({}), [], 'T')
    expect(body).toMatchObject({
      assetID: 7,
      ticket: 'T',
      meta: { locExtra: 'Left wall' },
      customFieldsValues: null,
    })
    // An edit is addressed by assetID alone; the copies and replacements below carry zubID and no
    // assetID.
    expect(body).not.toHaveProperty('zubID')
    // The date changes from 03.02.2024 to 2024-02-03. A counterValue of 0 must not be mistaken for
    // an empty one.
    expect(body.basicData).toMatchObject({
      purchaseDate: '2024-02-03',
      endOfLife: undefined,
      locationID: 12,
      counterValue: 0,
      counterFactor: 10,
    })
  })

  // A copy keeps cost, reading and factor and has no tie to its source. A replacement starts with
  // no cost, date or reading and with factor 1, and names asset 7 as the one it replaces.
  it.each([
    ['copy', { purchaseCost: 99.5, counterValue: 0, counterFactor: 10 }, undefined],
    ['replace', { purchaseCost: null, purchaseDate: undefined, counterValue: null, counterFactor: 1 }, 7],
  ] as const)('makes a new asset of a %s', (mode, basicData, replacedAssetID) => {
    const body = saveBodyOf(toForm(meter, mode), [])
    expect(body).toMatchObject({ zubID: 2, basicData })
    expect(body.replacedAssetID).toBe(replacedAssetID)
    expect(body).not.toHaveProperty('assetID')
  })

  it('drops the counter values once the block is off', () => {
    // The form still holds the water values; the switch alone clears them from the body. Type,
    // unit, reading and factor become null, the other two become 0.
    expect(saveBodyOf(edited({ hasCounterBlock: false }), []).basicData).toMatchObject({
      counterType: null,
      counterTypeUnitID: null,
      counterValue: null,
      counterFactor: null,
      decimalCount: 0,
      disableShrinkingValues: 0,
    })
  })
})

describe('the form', () => {
  // The faults are compared as a list of keys, so their order matters too. A name of one space
  // counts as empty, and a hidden counter block is not checked.
  it.each<[Partial<AssetForm>, CounterType, string[]]>([
    [{}, water, []],
    [{ name: ' ', status: [], assetTypeID: null }, water, ['name', 'assetTypeID', 'status']],
    [{ counterValue: null }, water, ['counterValue']],
    [{ counterValue: null }, heat, []],
    [{ counterValue: null, hasCounterBlock: false }, water, []],
  ])('checks %j', (changes, counter, faults) => {
    expect(Object.keys(errorsOf(edited(changes), counter))).toEqual(faults)
  })

  // For a number 0 is an answer, but a required yes/no field is filled only by 1.
  it.each([
    ['number', { numberValue: 0 }, false],
    ['number', {}, true],
    ['bool', { booleanValue: 0 }, true],
    ['bool', { booleanValue: 1 }, false],
  ] as const)('finds a required %s field with %j missing: %s', (fieldType, stored, missing) => {
    const customFields = [{ ID: 1, zubID: 1, name: 'Field', fieldType, required: true, meta: {} }]
    expect(loadCustomFields({ customFields }, [{ customFieldID: 1, ...stored }]).map(isMissing)).toEqual([
      missing,
    ])
  })

  it('never keeps the unit of another counter type', () => {
    // Unit 1 is not a heat unit, so the single unit that heat has, 5, is taken.
    expect(counterChoice(edited({}), heat)).toEqual({
      counterType: 'heat',
      counterTypeUnitID: 5,
      disableShrinkingValues: false,
    })
    // Water has two units, and the foreign 5 gives way to 0 instead of to either of them.
    expect(counterChoice(edited({ counterTypeUnitID: 5 }), water).counterTypeUnitID).toBe(0)
  })
})

it.each([
  ['thisWeek', '12.01.2026', '18.01.2026'],
  ['lastWeek', '05.01.2026', '11.01.2026'],
  ['lastMonth', '01.12.2025', '31.12.2025'],
  ['lastQuarter', '01.10.2025', '31.12.2025'],
  ['lastYear', '01.01.2025', '31.12.2025'],
  ['last7Days', '11.01.2026', '18.01.2026'],
  ['overall', null, null],
] as const)('on a Sunday in January, %s runs from %s to %s', (range, minDate, maxDate) => {
  // A Sunday shows that weeks start on Monday: the 18th still belongs to the week from the 12th.
  // January makes the last month and quarter reach back into 2025.
  expect(boundsOf(range, new Date(2026, 0, 18, 15))).toEqual({ minDate, maxDate })
})

// A week belongs to the year of its Thursday. 29 December 2025 is a Monday whose Thursday is 1
// January 2026, hence week 1 of 2026; 1 January 2021 is a Friday, hence week 53 of 2020.
it.each([
  [new Date(2025, 0, 30), 'CW 05 2025'],
  [new Date(2025, 11, 29), 'CW 01 2026'],
  [new Date(2021, 0, 1), 'CW 53 2020'],
])('gives %s the week %s', (date, text) => {
  expect(calendarWeek(date)).toBe(text)
})

it('lays the time axis on whole units, with at most 20 ticks', () => {
  const [from, to] = [new Date(2026, 1, 10).getTime(), new Date(2026, 4, 2).getTime()]
  // The span from 10 February to 2 May gets ticks in January, April and July, so the axis encloses
  // it on both sides.
  expect(ticksOf(from, to, 'quarter').map((tick) => new Date(tick).getMonth())).toEqual([0, 3, 6])
  // The span has over 1900 hours, so the ticks must be thinned and still reach its end.
  const hours = ticksOf(from, to, 'hour')
  expect(hours.length).toBeLessThanOrEqual(20)
  expect(hours.at(-1)).toBeGreaterThanOrEqual(to)
})

// A problem does not always cost a row its confirmation: the ambiguous location is listed, yet the
// row stays confirmed. An unknown type is no problem under 'select-type'.
it.each([
  [{ assetTypeName: 'Safe', duplicateEntryFile: 1 }, 'multiple-types', ['duplicate'], false],
  [{ assetTypeName: '' }, 'multiple-types', ['type'], false],
  [{ assetTypeName: 'Type not found' }, 'select-type', [], true],
  [{ assetTypeName: 'Safe', roomLocation: 'Ambiguous location' }, 'multiple-types', ['location'], true],
] as const)('reviews the import row %j under %s', (row, option, problems, isConfirmed) => {
  expect(reviewOf(row, option)).toMatchObject({ problems, isConfirmed })
})

it('drops a period with its date field, and an outside search with the next filter', () => {
  // Only the names of the filters that change are compared, not their new values.
  const cleared = (...args: Parameters<typeof adjustFilters>) => Object.keys(adjustFilters(...args))
  expect(cleared({ search: 'a' }, { search: 'a' })).toEqual([])
  expect(cleared({ search: 'a', status: 'inUse' }, { search: 'a' })).toEqual(['search'])
  expect(cleared({ periodEnd: '01.01.2026' }, { dateFilter: 'endOfLife' })).toContain('periodEnd')
})

it.each([
  [
    0,
    'assetExport',
    { filters: { typeID: '30' }, reportFields: expect.arrayContaining(['name', 'status']) as unknown },
  ],
  [1, 'assetsMeasurementsExport', { filters: { typeID: '30' } }],
])('schedules, as choice %d, the report "%s" of the listed assets', async (choice, reportType, meta) => {
  const open = vi.fn()
  report.setScheduler(open)
  // Not awaited yet, because it waits for the dialog: the choice has to be made through `close`
  // first, or the test would hang.
  const scheduling = scheduleAssetReport({ typeID: '30' }, { ID: 2, timezone: 'Europe/Berlin' })
  const { options } = dialogs.top?.props as { options: unknown[] }
  dialogs.top?.close(options[choice])
  await scheduling
  expect(open.mock.calls).toEqual([[{ reportType, meta, zubID: 2, timezone: 'Europe/Berlin' }]])
})
