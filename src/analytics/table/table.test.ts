/*
 * Checks the way from raw sums to shown cells in steps: the formulas alone, then single cells, the
 * rows made from an answer, the totals, the days of a period and the settings of the real column
 * tables. Most cases compare the finished text, so rounding and units are tested along with the
 * arithmetic.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { columnTable } from '../columns/columnTable'
import { perWorker } from '../columns/perWorker'
import type { Formula, FormulaName, StatisticColumn } from './column'
import { formulas } from './formulas'
import { cellOf, daysOf, sourceRows, totalCells } from './rows'

/**
 * Has two keys by default, so a test that gives only `a` has a missing statistic unless it narrows
 * `keys`.
 */
const column = (
  formula: StatisticColumn['formula'],
  fields: Partial<StatisticColumn> = {},
): StatisticColumn => ({
  uniqueId: 1,
  keys: ['a', 'b'],
  formula,
  headerText: 'Rooms',
  subText: false,
  isComparable: 'separate',
  ...fields,
})

describe('formulas', () => {
  // All cases share 7 days and 2 zubs: 28 / 7 / 2 = 2 per zub, while 7 * 5400 seconds come to 90
  // minutes a day.
  it.each<[FormulaName | Formula, number[], string | undefined, Partial<StatisticColumn>?]>([
    ['avgOverDays', [22], '3'],
    ['avgOverDays', [22], '3.1', { precision: 2 }],
    ['avgOverDays', [4], '0.57', { precision: 2 }],
    ['avgOverDays', [86], '12', { precision: 2 }],
    ['avgOverDaysPerZub', [28], '2'],
    ['subtractAvgOverDays', [35, 0], '5'],
    ['subtractAvgOverDays', [35, 7, 14], '2'],
    ['addAvgOverDays', [7, NaN], '1'],
    ['averageTimeInMinutes', [5400, 3], '30 min'],
    ['averageTimeInMinutes', [5400, 0], undefined],
    ['averageTimeInMinutes', [0, 3], '0 min'],
    ['totalTimeInMinutes', [7 * 5400], '1 h, 30 min'],
    ['percent', [8, 6], '75%', { unitSuffix: '%' }],
    ['percent', [0, 6], undefined],
    [perWorker, [70, 14], '5', { precision: 2 }],
    [perWorker, [0, 14], undefined],
  ])('%s of %j over a week in two zubs is %s', (formula, values, expected, format = {}) => {
    const apply = typeof formula === 'string' ? formulas[formula] : formula
    // A formula without an answer returns undefined, which the optional chaining lets match an
    // expected undefined.
    expect(apply(values, { days: 7, zubs: 2 }, format, [])?.text).toBe(expected)
  })

  it.each([
    [[720, 1], '+20%', 'danger'],
    [[480, 1], '-20%', 'success'],
    [[600, 1], '0%', 'success'],
  ])('tells that %j seconds are a change against ten minutes', (values, text, tone) => {
    // The compared 600 seconds in one cleaning are ten minutes, so 720 seconds are 20% more. No
    // change at all counts as a success.
    const change = formulas.avgTimeChangePercent(values, { days: 1, zubs: 1 }, { unitSuffix: '%' }, [600, 1])
    expect(change).toMatchObject({ text, tone })
  })
})

describe('cells', () => {
  // The lengths differ so that a cell using the wrong one shows: 70 is 10 a day over 7 days but 5
  // over 14.
  const days = { main: 7, compare: 14 }

  // Sums may arrive as strings, so '35' must count as a number. With `forceTotal` the sum is
  // divided by 1 day, not 7, and 35 stays 35.
  it.each<[string, StatisticColumn, Record<string, unknown>, string | undefined]>([
    ['a 0 as a figure', column('subtractAvgOverDays'), { a: '35', b: 0 }, '5'],
    ['nothing where a statistic is missing', column('subtractAvgOverDays'), { a: 35 }, undefined],
    ['nothing where a statistic is null', column('subtractAvgOverDays'), { a: 35, b: null }, undefined],
    ['a total of 0', column(undefined), { a: '0', b: 1 }, '0'],
    ['the total of the period', column('avgOverDays', { keys: ['a'], forceTotal: true }), { a: 35 }, '35'],
  ])('show %s', (_name, shown, sums, expected) => {
    expect(cellOf(shown, { sums }, days).main?.text).toBe(expected)
  })

  it('average the compared period over its own days', () => {
    const cell = cellOf(
      column('avgOverDays', { keys: ['a'] }),
      { sums: { a: 70 }, compared: { a: 70 } },
      days,
    )
    expect([cell.main?.text, cell.compare?.text]).toEqual(['10', '5'])
  })
})

describe('rows', () => {
  it('are zubs, and members where a single zub has its figures by member', () => {
    // JavaScript lists integer keys in ascending order, so rows come by ID however the answer was
    // written.
    expect(sourceRows({ 2: { a: 1 }, 1: { a: 2 } }, undefined)).toMatchObject([
      { kind: 'zub', ID: 1 },
      { kind: 'zub', ID: 2 },
    ])
    // With a single zub, a first inner key made of digits marks a level of members; a statistic's
    // name there would mean the zub's own sums.
    expect(sourceRows({ 5: { 40: { a: 1 }, 12: { a: 2 } } }, undefined)).toMatchObject([
      { kind: 'member', ID: 12 },
      { kind: 'member', ID: 40 },
    ])
  })

  it('are left out where the compared period lacks them', () => {
    const rows = sourceRows({ 1: { a: 1 }, 2: { a: 1 } }, { 2: { a: 3 } })
    expect(rows).toEqual([{ kind: 'zub', ID: 2, sums: { a: 1 }, compared: { a: 3 } }])
  })

  it('add up in the columns that have a total', () => {
    const rows = sourceRows({ 1: { a: '7' }, 2: { a: 14 } }, undefined)
    const columns = [column('avgOverDays', { keys: ['a'], showTotal: true }), column('percent')]
    const totals = totalCells(columns, rows, { main: 7, compare: 1 })
    // '7' and 14 are added as numbers, and 21 over 7 days is 3. The column without a total keeps
    // an empty cell, so that places still match the columns.
    expect(totals?.map(({ main }) => main?.text)).toEqual(['3', undefined])
  })
})

describe('periods', () => {
  // Fixes today as 6 March, the end of an open period: from 5 March that makes 2 days.
  beforeEach(() => void vi.setSystemTime('2024-03-06T10:20'))
  afterEach(() => void vi.useRealTimers())

  it.each([
    [{ start: '01.03.2024', end: '07.03.2024' }, 7],
    [{ start: '31.03.2024', end: '31.03.2024' }, 1],
    [{ start: '05.03.2024' }, 2],
  ])('count both ends of %j', (period, days) => {
    expect(daysOf(period)).toBe(days)
  })
})

describe('column tables', () => {
  // IDs are looked up across all groups. An unknown one gives undefined, which fails the
  // expectations below.
  const find = (name: Parameters<typeof columnTable>[0], ID: number, choices = {}) =>
    columnTable(name, choices)
      .flatMap(({ columns }) => columns)
      .find(({ uniqueId }) => uniqueId === ID)

  it("count a tool's items by its item type, and average per zub only where that makes sense", () => {
    expect(find('createDoneTableModule', 36, { itemType: 'TOOL1' })?.keys).toEqual(['TOOL1_created_total'])
    expect(find('housekeepingTable_1', 8, { avgPerZub: true })?.formula).toBe('subtractAvgOverDaysPerZub')
    // Column 63 keeps its plain daily average even when averages per zub are asked for.
    expect(find('housekeepingTable_new_2', 63, { avgPerZub: true })?.formula).toBe('avgOverDays')
  })

  it('show totals where they are offered, but rooms do not add up over days', () => {
    expect(find('housekeepingTable_new_1', 49)).toMatchObject({ forceTotal: true })
    // Asking for averages turns the forced total off, so the sum is divided by the days again.
    // Columns 42 and 7 have it off without that choice.
    expect(find('housekeepingTable_new_1', 49, { showAverage: true })).toMatchObject({ forceTotal: false })
    expect(find('housekeepingTable_new_1', 42)).toMatchObject({ forceTotal: false })
    expect(find('housekeepingTable_1', 7)).toMatchObject({ forceTotal: false })
  })
})
