/*
 * Checks which end of a date range is marked as wrong, and what the export sends and makes of the
 * answer.
 */
import { expect, it } from 'vitest'
import { RefusedError } from '@/core/http/answers'
import { fakeServer } from '@/core/http/fakeServer'
import { historyExport, rangeErrors } from './historyApi'

const work = { ID: 1, date: '05.03.2024' }

// A missing end is marked itself, a reversed range on both sides, and equal ends are fine.
it.each([
  [null, null, { start: false, end: false }],
  [null, 5, { start: true, end: false }],
  [5, null, { start: false, end: true }],
  [6, 5, { start: true, end: true }],
  [5, 5, { start: false, end: false }],
])('checks the range from %s to %s', (start, end, errors) => {
  expect(rangeErrors(start, end)).toEqual(errors)
})

it('decodes a spreadsheet, and makes no file of an error record', async () => {
  const seen = fakeServer(() => 'UEsDBA==')
  const { name, size } = await historyExport(work, null, null)
  expect([name, size]).toEqual(['Room History Report.xlsx', 4])
  expect(seen[0]?.body).toEqual({ workID: 1, startDate: '05.03.2024', endDate: '' })

  // From here on the server answers with a record instead of text, which must reject.
  fakeServer(() => ({ error: 'too long' }))
  await expect(historyExport(work, null, null)).rejects.toThrow(RefusedError)
})
