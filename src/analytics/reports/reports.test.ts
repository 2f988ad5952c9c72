/*
 * Checks how schedules travel from wire data or a preset into the form and back into the body that
 * is saved, along with validation, the summary text and the runs of the repository. Most cases go
 * through `bodyOfNew` for a new schedule or `resave` for a stored one, so they test loading and
 * saving together. The clock is fixed before each case, because default times and the check for
 * past times depend on it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { loadedSchedule, newSchedule, type ScheduleForm } from './form/scheduleForm'
import { saveBodyOf } from './form/saveBody'
import { errorsOf, hasErrors } from './form/validation'
import { toRepositoryRuns } from './run'
import { toSchedule, type WireSchedule } from './schedule'
import { scheduleText } from './scheduleText'

const zub = { ID: 1, timezone: '' }
/**
 * Unix seconds, as the form keeps them. A text with a time but no offset is read in local time,
 * whereas a bare date would be read as UTC, so callers write "T00:00" even for a whole day.
 */
const stampOf = (text: string) => new Date(text).getTime() / 1000

// Two minutes before midnight on a Sunday, so that a default a few minutes ahead falls on the next
// day.
beforeEach(() => void vi.setSystemTime('2025-03-02T23:58'))
afterEach(() => void vi.useRealTimers())

/**
 * The changes are laid over the defaults of a new form, so each case names only the fields it is
 * about.
 */
function bodyOfNew(changes: Partial<ScheduleForm>) {
  const { form, source } = newSchedule({ reportName: 'Repairs', reportType: 'repairToolExport' }, zub)
  return saveBodyOf({ ...form, ...changes }, source, [])
}

/**
 * Numbers are texts here, as the wire may send them, and the date within `reportDateTime` is zeros
 * because a weekly run depends on its weekdays. `note` has no field in the form; it is there to
 * show that unknown content survives saving.
 */
const weekly: WireSchedule = {
  ID: '7',
  reportName: 'Repairs',
  reportType: 'repairToolExport',
  zubID: '1',
  outputAs: 'email',
  recipientEmails: 'a@hotel.example;b@hotel.example',
  recipients: [],
  isRepeat: 'Y',
  repeatBasis: 'weekly',
  repeatDay: '1000100',
  step: '2',
  reportStartDate: '2025-01-06',
  reportDateTime: '0000-00-00 07:05:00',
  meta: {
    note: 'kept',
    filters: {
      duration: 'custom',
      fromDate: '01.02.2025',
      toDate: '28.02.2025',
      locationID: 4,
      exportParams: {
        statOptions: [
          { uniqueId: 36, headerText: 'Created' },
          { uniqueId: 38, headerText: 'Done' },
        ],
      },
      reportColumns: ['36'],
    },
    reportFilterDetails: [{ key: 'room', value: '101' }],
  },
}

/**
 * Loads a stored schedule, lets `change` edit the form in place, and builds the body to save. The
 * one filter definition has the key "room", matching the filter stored in `weekly`.
 */
function resave(wire: WireSchedule, change: (form: ScheduleForm) => void = () => undefined) {
  const { form, source } = loadedSchedule(toSchedule(wire), {}, zub)
  change(form)
  return saveBodyOf(form, source, [{ key: 'room', operators: [], isDate: false }])
}

describe('the time of a new report', () => {
  // Only the time of day matters in these cases: the stamp lies on 2 March, yet the single run is
  // expected on 3 March, the form's default day.
  const reportTime = stampOf('2025-03-02T18:30')

  it.each([
    ['once', {}, { isRepeat: 'N', reportDateTime: '2025-03-03 18:30:00' }],
    ['daily', { step: 0 }, { isRepeat: 'Y', reportDateTime: '0000-00-00 18:30:00', step: 1 }],
    ['yearly', { reportDay: 5, reportMonth: 7 }, { reportDateTime: '0000-07-05 18:30:00' }],
    ['monthly', { repeatDate: 15 }, { repeatDate: 15, reportStartDate: '2025-03-03' }],
    [
      'monthly',
      { monthMode: 'weekDay' as const, reportWeek: 2, reportWeekDay: 5 },
      { repeatDate: 2, repeatDay: 5 },
    ],
  ] as const)('%s %o', (repeat, changes, expected) => {
    expect(bodyOfNew({ repeat, reportTime, ...changes })).toMatchObject(expected)
  })

  it('is soon, also across midnight, and sends no first day for one run', () => {
    const body = bodyOfNew({})
    // 23:58 plus five minutes is 00:03 on the next day, so the date has to move along with the
    // time.
    expect(body.reportDateTime).toBe('2025-03-03 00:03:00')
    expect(body).not.toHaveProperty('reportStartDate')
  })
})

describe('an edited report', () => {
  it('keeps a time that this day lacks, since the clocks change', () => {
    // In much of Europe the clocks jump from 02:00 to 03:00 on this day. A `Date` built for 02:30
    // would then read 03:30, so an untouched time must not be saved by way of today's date. In
    // zones without that jump the case passes more easily.
    vi.setSystemTime('2025-03-30T12:00')
    const reportDateTime = '0000-00-00 02:30:00'
    expect(resave({ ...weekly, reportDateTime })).toMatchObject({ reportDateTime })
  })

  it('comes back whole when nothing is changed', () => {
    // Compares only the fields named here. The ID and step come back as numbers, and the addresses
    // as a list split at the semicolon.
    expect(resave(weekly)).toMatchObject({
      reportSchedulerID: 7,
      repeatBasis: 'weekly',
      repeatDay: '1000100',
      step: 2,
      reportStartDate: '2025-01-06',
      reportDateTime: '0000-00-00 07:05:00',
      recipientEmails: ['a@hotel.example', 'b@hotel.example'],
      meta: {
        note: 'kept',
        filters: { duration: 'custom', fromDate: '01.02.2025', locationID: 4, reportColumns: ['36'] },
        reportFilterDetails: [{ key: 'room', value: '101' }],
      },
    })
  })

  it.each([
    ['repairToolExport', {}, true],
    ['taskPDF', {}, false],
    ['checklistCompletionStatisticsPDF', { areaType: 'task' }, false],
    // The other reports of its type are opened like this.
    ['repairToolExport', { isHskReport: true }, false],
    ['housekeeping-overviewExport', {}, true, 'housekeeping'],
  ])(
    'of the type %s, opened with %o, can be had in both formats: %s',
    (reportType, request, isOffered, selectedTool?: string) => {
      // Only the last row names a tool; in the others `selectedTool` is undefined.
      const meta = { filters: { exportParams: { selectedTool } } }
      const { source } = loadedSchedule(toSchedule({ ...weekly, reportType, meta }), request, zub)
      expect(source.offersFormat).toBe(isOffered)
    },
  )

  it('is saved as the form shows it', () => {
    const body = resave(weekly, (form) => {
      // One changed day has to reach two places in the saved content: the filter's own `fromDate`
      // and the `startDate` of the export parameters.
      form.fromDate = stampOf('2025-02-10T00:00')
      form.columns = [38]
      form.filters = []
    })
    expect(body.meta).toMatchObject({
      filters: { fromDate: '10.02.2025', exportParams: { startDate: '10.02.2025' }, reportColumns: [38] },
      reportFilterDetails: [],
    })
  })

  it('keeps the day of a yearly report', () => {
    // A yearly schedule keeps its month and day inside `reportDateTime`, with zeros for the year,
    // so losing that part would lose the day of the run.
    const yearly = { ...weekly, repeatBasis: 'yearly', reportDateTime: '0000-07-05 18:30:00' }
    expect(resave(yearly).reportDateTime).toBe('0000-07-05 18:30:00')
  })

  it('leaves the content of a housekeeping report alone', () => {
    const { form, source } = loadedSchedule(toSchedule(weekly), { isHskReport: true }, zub)
    // Emptying the duration would show up in the errors or in the saved content if the form's
    // values were used for such a report. Neither may happen: `meta` must equal what was loaded.
    form.duration = ''
    expect(hasErrors(errorsOf(form, source, []))).toBe(false)
    expect(saveBodyOf(form, source, []).meta).toEqual(weekly.meta)
  })
})

it('asks only for what the chosen repetition and destination need', () => {
  const { form, source } = newSchedule({ reportName: 'Repairs', reportType: 'taskPDF' }, zub)
  const missing = (changes: Partial<ScheduleForm>) => {
    // Errors of filters sit in a map of their own under `filters`. Taking them out lets the helper
    // return one flat list, with the form's fields first and the filter keys after them.
    const { filters, ...fields } = errorsOf({ ...form, ...changes }, source, [
      { key: 'createTime', operators: ['custom'], isDate: true },
    ])
    return [...Object.keys(fields), ...Object.keys(filters)]
  }
  const emails = ['a@hotel.example']
  expect(missing({ emails })).toEqual([])
  expect(missing({ emails, repeat: 'weekly' })).toEqual(['weekdays'])
  // The default time is 00:03, which on 2 March has already passed at 23:58. The same time on the
  // default day, 3 March, is still ahead and gives no error above.
  expect(missing({ emails, reportDate: stampOf('2025-03-02T00:00') })).toEqual(['reportTime'])
  // An address of blanks counts as none, and the error is named "email" although the field is
  // `emails`.
  expect(missing({ emails: [' '] })).toEqual(['email'])
  expect(missing({ outputAs: 'handover' })).toEqual(['recipients'])
  expect(missing({ outputAs: 'article', duration: 'custom' })).toEqual(['fromDate', 'article'])
  // A custom range with a first day but no last one, hence incomplete.
  const between = { key: 'createTime', operator: 'custom', value: '', day: 1, dayTo: null }
  expect(missing({ emails, filters: [between] })).toEqual(['createTime'])
})

it('says when a report runs', () => {
  // The ones at positions 0 and 4 of "1000100" are Monday and Friday, and a step of 2 gives "Every
  // 2 weeks".
  expect(scheduleText(toSchedule(weekly))).toBe('Every 2 weeks · Monday, Friday · 07:05')
})

it('names the runs of the repository after their schedules, the newest first', () => {
  // Run 1 finds its schedule although its ID is the text "7". Run 2 belongs to schedule 8, which
  // has no entry, and brings no name of its own, so its name stays empty.
  const runs = toRepositoryRuns({
    scheduleQueue: {
      a: { ID: 1, schedulerID: '7', reportDateTime: '2025-01-06 07:00:00' },
      b: { ID: 2, schedulerID: 8, reportDateTime: '2025-01-13 07:00:00' },
    },
    scheduleReports: { 7: { reportName: 'Repairs', fileTitle: 'repairs.csv' } },
  })
  expect(runs).toMatchObject([
    { ID: 2, name: '' },
    { ID: 1, name: 'Repairs', fileTitle: 'repairs.csv', time: stampOf('2025-01-06T07:00') },
  ])
})
