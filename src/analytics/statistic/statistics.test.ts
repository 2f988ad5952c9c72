/*
 * Checks the statistic modules' logic without drawing a chart: loading, request building, hours,
 * durations, ring slices and counts by tree. The loading tests run inside an effect scope, because
 * no component is there to own the watchers. The others pass plain inputs to the functions and
 * compare the results, with one spy standing in for the zub's tools.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import type { TreeNode } from '@/core/reference/tree'
import { zubs } from '@/core/zubs/zubs'
import { useStatistic } from './contract/useStatistic'
import { createDoneRequest, kindOf } from './createDone/createDone'
import { formatDuration } from './doneTime/formatDuration'
import { slicesOf } from './generic/chartRow'
import { toFigures } from './hours/createHours'
import { countSourceOf } from './typeCount/countSource'
import { countsBelow, overviewOf, toRows, topOf } from './typeCount/countTree'

// Without this the mocked tool lookup would carry over into later tests.
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

it('the newest period wins, whatever order the answers arrive in, and no old figures stand meanwhile', async () => {
  const month = ref('May')
  // Holds the resolver of each month's promise, so the test decides in which order the answers
  // arrive.
  const answers: Record<string, (figures: string) => void> = {}
  const scope = effectScope()
  const load = scope.run(() =>
    useStatistic(
      () => ({ month: month.value }),
      (asked) => new Promise<string>((resolve) => (answers[asked.month] = resolve)),
    ),
  )
  month.value = 'June'
  await nextTick()
  answers.June?.('June figures')
  await vi.waitFor(() => expect(load?.data.value).toBe('June figures'))
  // May answers after June has been shown, and must not replace it.
  answers.May?.('May figures')
  month.value = 'July'
  await nextTick()
  // June's figures have to go as soon as July is asked for, not when July answers.
  expect(load?.data.value).toBeUndefined()
  expect(load?.isLoading.value).toBe(true)
  answers.July?.('July figures')
  await vi.waitFor(() => expect([load?.data.value, load?.isLoading.value]).toEqual(['July figures', false]))
  scope.stop()
})

it('asks for nothing where there is nothing to count, and is not busy then', async () => {
  const read = vi.fn()
  const load = effectScope().run(() => useStatistic(() => undefined, read))
  await vi.waitFor(() => expect(load?.isLoading.value).toBe(false))
  expect(read).not.toHaveBeenCalled()
})

// Each row gives the inputs, then the chart kind, the grouping and the flag that is sent. An
// explicit false survives, whereas a flag left out becomes true for a line or bar and stays
// undefined for a doughnut.
it.each([
  [{ groupBy: 'Auto', startDate: '01.04.2024', endDate: '10.04.2024' }, 'line', 'day', true],
  [{ includeDone: true }, 'bar', 'year', true],
  [{ sumDiagType: 'bar', includeDone: false }, 'bar', 'year', false],
  [{}, 'doughnut', 'year', undefined],
])('%o makes a %s chart by %s', (inputs, kind, groupBy, includeDoneInTimespan) => {
  expect(kindOf(inputs)).toBe(kind)
  expect(createDoneRequest(inputs, 'REPAIR', 1)).toMatchObject({ groupBy, includeDoneInTimespan })
})

it('counts by hour, and knows when there is nothing to show', () => {
  const figures = toFigures({ statsCreated: { '07': '3' }, statsDone: [] })
  // The slice covers the hours 06, 07 and 08, of which only 07 has a count, sent as text.
  expect(figures?.created?.slice(6, 9)).toEqual([0, 3, 0])
  expect(toFigures({ statsCreated: [], statsDone: [] })).toBeNull()
  // With a mode, the counts are read from `stats` and the other series is absent.
  expect(toFigures({ stats: { '00': 1 } }, 'done')).toEqual({ done: [1, ...Array<number>(23).fill(0)] })
})

it('writes whole days as days', () => {
  // 36 leaves 12 over after one day, so it stays in hours.
  expect([1, 12, 24, 48, 36].map(formatDuration)).toEqual([
    '1 hour',
    '12 hours',
    '1 day',
    '2 days',
    '36 hours',
  ])
})

it('draws totals within totals by what each adds', () => {
  const totals = [
    { label: 'Total', value: 100, color: 'grey' },
    { label: 'Done', value: 60, color: 'blue' },
    { label: 'Perfect', value: 20, color: 'green' },
  ]
  // From the inside: 20, then 60 - 20 = 40, then 100 - 60 = 40.
  expect(slicesOf(totals).map(({ value }) => value)).toEqual([20, 40, 40])
  // The row without a colour loses its slice but is still subtracted from the total around it.
  expect(slicesOf(totals.map((row, index) => (index === 1 ? { ...row, color: '' } : row)))).toMatchObject([
    { label: 'Perfect', value: 20 },
    { label: 'Total', value: 40, total: 100 },
  ])
})

/**
 * Counting reads only the ID, name and children, so the other fields can be the same for every
 * node.
 */
const node = (ID: number, name: string, children: TreeNode[] = []): TreeNode => ({
  ID,
  name,
  children,
  zubID: 1,
  treeID: 1,
  level: 1,
  l: 0,
  r: 0,
})
const house = node(1, 'House', [node(2, 'Floor', [node(3, 'Room 1')]), node(4, 'Floor'), node(5, 'Roof')])

it('counts by the main tree of a tool, which need not be among its `trees`', () => {
  const names = { name: '', titleListing: '', titleDetail: '' }
  const stems = { baseCtrl: '', productName: '', accessedType: '', v2_tasks_type: 'TOOL1' }
  const trees = [{ key: 'subject' }]
  // `cause` is the main tree's key and is deliberately missing from `trees`; `colour` is in
  // neither place and so gives no source.
  vi.spyOn(zubs, 'getTmToolByKey').mockReturnValue({
    key: 'complaint',
    categoryTreeKey: 'cause',
    trees,
    ...names,
    ...stems,
  })
  const keysOf = (type: string) => {
    const source = countSourceOf({ tmType: 'complaint', type })
    return source && [source.filterKey, source.toolTree?.key]
  }
  expect(['type', 'subject', 'colour'].map(keysOf)).toEqual([
    ['causeID', undefined],
    ['subjectID', 'subject'],
    undefined,
  ])
})

it('adds up what lies below each child, and gives children of one name one bar', () => {
  const counts = toRows({
    res: [
      { ID: '3', count: '2', locationName: 'Room 1' },
      { ID: 4, count: 5, locationName: 'Floor' },
      { ID: 1, count: 9 },
    ],
  })
  // Room 1 brings 2 to the first Floor and the second Floor has 5, which makes 7 under the first
  // one's ID. The 9 at the house itself belong to no child, and Roof has nothing to show.
  expect(overviewOf(house, counts)).toEqual([{ ID: 2, name: 'Floor', count: 7 }])
  // IDs decide here, not names, so the row of the other Floor stays out.
  expect(countsBelow(node(2, 'Floor', [node(3, 'Room 1')]), counts)).toHaveLength(1)
})

// The limit includes the bar for the rest: 30 entries with a limit of 5 give 4 bars and one for
// the other 26. A limit of 30 is cut to 20.
it.each([
  [10, undefined, 10, 'Other'],
  [9, undefined, 9, '9'],
  [30, 5, 5, 'Other'],
  [40, 30, 20, 'Other'],
])('of %s entries with a limit of %s shows %s bars, the last for %s', (count, limit, bars, last) => {
  const entries = Array.from({ length: count }, (_, index) => ({
    ID: index + 1,
    name: `${index + 1}`,
    count: 1,
  }))
  const top = topOf(entries, limit)
  expect([top.length, top.at(-1)?.name]).toEqual([bars, last])
  expect(top.reduce((sum, entry) => sum + entry.count, 0)).toBe(count)
})
