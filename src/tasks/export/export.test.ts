/*
 * Checks an export from the request to the file: the endpoint and body for each kind of subject,
 * the columns on offer, and the file that an answer becomes. The clock is set because the end of
 * the period and the file name both read the current time.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { exportFile } from './exportFile'
import { exportRequest, initialChoices, offeredColumns } from './exportRequest'

const toolInfo: TmToolRecord = {
  key: 'complaints',
  name: 'Complaints',
  titleListing: '',
  titleDetail: '',
  baseCtrl: 'tmTool1',
  v2_tasks_type: 'TOOL1',
  productName: 'glitch',
  accessedType: 'glitch',
  exportFields: [{ key: 'guestName' }],
}
/**
 * In seconds, as the server counts; noon on 3 February gives the `minDate` expected below.
 */
const zub = { ID: 5, createTime: new Date('2020-02-03T12:00').getTime() / 1000 }

// A time without a zone is read as local, so the expected texts do not depend on the machine's
// time zone.
beforeEach(() => void vi.setSystemTime('2026-03-10T09:05'))
afterEach(() => void vi.useRealTimers())

it.each([
  [{ type: 'TASK' }, 'tmExport/task2Export', ''],
  [{ type: 'GUEST' }, 'tmExport/tm2Export', 'GUEST'],
  [{ type: 'TOOL1', toolInfo }, 'tmExport/tmToolExport', 'TOOL1'],
])("exports %o from the zub's first day until today", (subject, endpoint, type) => {
  expect(exportRequest(subject, initialChoices(subject), zub)).toMatchObject({
    endpoint,
    body: {
      type,
      minDate: '03.02.2020',
      maxDate: '10.03.2026',
      zubID: 5,
      cols: { priority: true, comments: false },
    },
  })
})

it("offers a tool's own columns, but none that the tool or the zub lacks", () => {
  // The zub disables `link`, and `priority` is withheld from tools.
  const keys = offeredColumns({ type: 'TOOL1', toolInfo }, { disabledTmExportFields: ['link'] }).map(
    ({ key }) => key,
  )
  expect(['title', 'guestName', 'priority', 'link'].filter((key) => keys.includes(key))).toEqual([
    'title',
    'guestName',
  ])
})

it('saves text as CSV behind a byte order mark, Base64 as a workbook, and a refusal not at all', () => {
  // Three bytes for the mark and three for the text make 6.
  expect(exportFile({ type: 'REPAIR' }, { csv: 'a;b' })).toMatchObject({
    name: 'Repairs_10.03.2026_09-05.csv',
    size: 6,
  })
  // Eight Base64 characters, two of them padding, hold 4 bytes.
  expect(exportFile({ type: 'TOOL1', toolInfo }, 'UEsDBA==')).toMatchObject({
    name: 'Complaints_10.03.2026_09-05.xlsx',
    size: 4,
  })
  expect(() => exportFile({ type: 'REPAIR' }, { success: false })).toThrow('refused')
})
