/*
 * Mounts the two table components on hand-made rows and reads the result from the DOM. Columns
 * come from the real column table and pass through `linesOf`, so each line points by position into
 * the `cells` of a row. The first test covers headings, sorting and the total row; the second
 * covers when a row is named at all.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { columnTable } from '../columns/columnTable'
import FigureRows from './FigureRows.vue'
import FigureTable from './FigureTable.vue'
import { linesOf } from './useStatisticTable'

const row = (ID: number, name: string, ...values: number[]) => ({
  kind: 'zub' as const,
  ID,
  name,
  cells: values.map(cell),
})
const cell = (value: number) => ({ main: { value, text: String(value) } })

it('has a row for each house, sorted by the tapped figure, and the total below', async () => {
  const columns = columnTable('createDoneTableModule').flatMap((group) => group.columns)
  // The index is the place in `cells`, so the two columns taken are renumbered 0 and 1 to fit rows
  // of two values. A column without a heading would join the line before it and leave `done`
  // undefined.
  const [created, done] = linesOf(columns.slice(1, 3).map((column, index) => [column, index]))
  if (!created || !done) throw new Error('The table has no such figures')
  const table = mount(FigureTable, {
    props: {
      label: 'Repairs',
      groups: [
        { title: 'Morning', lines: [created] },
        { title: 'Evening', lines: [done] },
      ],
      rows: [row(1, 'City', 4, 9), row(2, 'Coast', 11, 2), row(3, 'Lake', 7, 5)],
      totals: [cell(22), cell(16)],
    },
  })
  const names = () => table.findAll('th[scope=row]').map((name) => name.text())

  expect(table.findAll('th[scope=colgroup]').map((title) => title.text())).toEqual(['Morning', 'Evening'])
  // The created figures 4, 11 and 7 make 22.
  expect(table.findAll('tr').at(-1)?.text()).toContain('22')
  const orders = []
  for (let taps = 0; taps < 3; taps++) {
    await table.findAll('button')[1]?.trigger('click')
    orders.push(names())
  }
  // After the first tap the second figures read 9, 5, 2, after the next 2, 5, 9, and the third tap
  // brings back the order of `rows`. The total stays last throughout.
  expect(orders).toEqual([
    ['City', 'Lake', 'Coast', 'Total'],
    ['Coast', 'Lake', 'City', 'Total'],
    ['City', 'Coast', 'Lake', 'Total'],
  ])
})

it.each([
  ['one house', [row(1, 'City', 4)], false, [], []],
  ['the only one of several that has figures', [row(1, 'City', 4)], true, ['City'], []],
  ['two', [row(1, 'City', 4), row(2, 'Coast', 11)], true, ['City', 'Coast', 'Total'], [15]],
  [
    'three',
    [row(1, 'City', 4), row(2, 'Coast', 11), row(3, 'Lake', 7)],
    true,
    ['City', 'Coast', 'Lake', 'Total'],
    [22],
  ],
])('names the figures of %s, and adds several up', (_, rows, isOfSeveral, names, totals) => {
  const [column] = columnTable('createDoneTableModule').flatMap((group) => group.columns)
  const groups = [{ title: '', lines: column ? linesOf([[column, 0]]) : [] }]
  // An empty list stands for no totals at all, which must leave out the "Total" row.
  const props = { label: 'Repairs', groups, rows, totals: totals.length ? totals.map(cell) : undefined }
  const table = mount(FigureRows, { props: { ...props, isOfSeveral } })
  const titles = table.findAll('th').map((title) => title.text())
  // The column has headings of its own in `th`, so only the names in question are compared.
  expect(titles.filter((title) => /^(City|Coast|Lake|Total)$/.test(title))).toEqual(names)
  // The last number is the total where there is one, such as 4 + 11 = 15, and otherwise City's own
  // 4.
  expect(table.findAll('td.number').at(-1)?.text()).toBe(String(totals[0] ?? 4))
})
