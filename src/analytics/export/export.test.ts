/*
 * Checks how a statistic table becomes an export: which columns are chosen at first, how they are
 * labelled, and what the data request, the schedule form and a comparison of clusters hand on.
 * Most cases start from a real column table through subjectOf, so a change to those tables can
 * change the expected numbers.
 */
import { expect, it } from 'vitest'
import { columnTable } from '../columns/columnTable'
import { dataRequest, fileNameOf, reportPreset } from './exportRequests'
import { exportSubject, startingColumns } from './exportSubject'

const period = { start: '01.03.2024', end: '07.03.2024' }
const comparePeriod = { start: '01.02.2024', end: '07.02.2024' }
const subjectOf = (name: Parameters<typeof columnTable>[0], compared?: typeof period) =>
  exportSubject(
    { groups: columnTable(name), period, comparePeriod: compared, zubIds: [1] },
    { selectedTool: 'repairTool' },
  )

// Column 41 is chosen only when periods are compared. Column 14 appears in neither case: a
// comparison leaves it out by its number, and without one a column other than 41 drops out only
// for an empty header.
it('starts with the columns that have something to say', () => {
  expect(startingColumns(subjectOf('createDoneTableModule').params)).toEqual([36, 37, 38, 39, 40])
  expect(startingColumns(subjectOf('createDoneTableModule', comparePeriod).params)).toContain(41)
  expect(startingColumns(subjectOf('housekeepingTable_2').params)).toEqual([11, 12, 13, 15])
  expect(startingColumns(subjectOf('housekeepingTable_2', comparePeriod).params)).not.toContain(14)
})

// A Set drops duplicates, so equal sizes mean that no label occurs twice.
it('names every column so that it can be told from the others', () => {
  for (const name of ['housekeepingTable_new_1', 'housekeepingTable_new_2', 'inspectionTable_1'] as const) {
    const labels = subjectOf(name).columns.map(({ label }) => label)
    expect(new Set(labels).size).toBe(labels.length)
    expect(labels).not.toContain('')
  }
})

// The columns go in as 12, 2 and must come out as 2, 12. The housekeeping row has no file name of
// its own and so covers the fallback.
it.each([
  [{ selectedTool: 'member', currentTab: 'users' }, 'Users', 'xlsxUsers'],
  [{ selectedTool: 'member', currentTab: 'devices' }, 'Users-devices', 'xlsxUsers'],
  [{ selectedTool: 'tasks2' }, 'Tasks', 'xlsx'],
  [{ selectedTool: 'complaints' }, 'Glitch', 'xlsx'],
  [{ selectedTool: 'housekeeping', currentTab: 'credits' }, 'Housekeeping', 'xlsx'],
])('exports %j as %s', (place, name, exportType) => {
  const params = { ...place, statOptions: [] }
  expect(fileNameOf(params)).toBe(name)
  expect(dataRequest(params, [12, 2])).toMatchObject({ exportType, reportColumns: [2, 12] })
})

// The first span is custom and brings its two dates along. The second moves with the day, so only
// its duration is expected and no compared dates.
it('hands the schedule form the type, the spans and the columns', () => {
  const { params } = subjectOf('createDoneTableModule', comparePeriod)
  const spans = [
    { duration: 'custom', period },
    { duration: 'lastDays_60', period: {} },
  ] as const
  expect(reportPreset(params, [37, 36], 'PDF', ...spans)).toEqual({
    reportType: 'repairToolPDF',
    meta: {
      filters: {
        exportParams: params,
        duration: 'custom',
        fromDate: '01.03.2024',
        toDate: '07.03.2024',
        compareMode: true,
        durationCompare: 'lastDays_60',
        reportColumns: [36, 37],
      },
    },
  })
})

// The first set has a cluster, whose ID, users and groups must survive. The second has none, so
// its zubs are put together from zubIDs and zubNames.
it('sends a comparison with the clusters as the server keeps them', () => {
  const cluster = {
    ID: 5,
    name: 'Coast',
    zubs: [{ ID: 2, name: 'Bay' }],
    users: { 7: ['member'] },
    groups: {},
  }
  const source = {
    groups: [],
    period,
    zubIds: [2],
    sets: [
      { name: 'Coast', zubIDs: [2], cluster },
      { name: 'Bay', zubIDs: [2] },
    ] as const,
    zubNames: { 2: 'Bay' },
  }
  expect(exportSubject(source, { selectedTool: 'housekeeping' }).params).toMatchObject({
    area: { ...cluster, zubIDs: [2] },
    areaCompare: { name: 'Bay', zubs: [{ ID: 2, name: 'Bay' }], zubIDs: [2] },
  })
})
