/*
 * Serves the report schedules and their past runs: saving, listing, pausing and deleting
 * schedules, listing runs and downloading one. What a member sees passes through schedulesFor,
 * which keeps the schedules that mayReport grants, and runs are listed only by way of such a
 * schedule. Saving first turns the request body into checked content through contentOf and
 * timingIn, and then creates a schedule or overwrites one. Changes act directly on the arrays and
 * objects in the demo's state, so the next request sees them.
 */
import type { Api, Call } from '../api'
import { dayOfText } from '../clock'
import type { Fields } from '../fields'
import { mayReport, memberOf } from '../hotel/hotel'
import { pageOf } from '../paging'
import { badRequest, refuse, Refusal } from '../refusals'
import { filtersOfType, REPORT_TYPES, reportsOf, type DemoRun, type DemoSchedule } from './reports'

const OUTPUTS = ['email', 'article', 'handover', 'analytics'] as const
const BASES = ['daily', 'weekly', 'monthly', 'yearly'] as const

/**
 * The list falls back to createTimeDesc for a sort that is not a key here.
 */
const SORTS: Record<string, (a: DemoSchedule, b: DemoSchedule) => number> = {
  nameAsc: (a, b) => a.reportName.localeCompare(b.reportName),
  nameDesc: (a, b) => b.reportName.localeCompare(a.reportName),
  createTimeAsc: (a, b) => a.createTime - b.createTime,
  createTimeDesc: (a, b) => b.createTime - a.createTime,
}

/** An area lists its exports and its PDFs alike. */
function isOfType({ reportType }: DemoSchedule, asked: string): boolean {
  // Asking for 'guestRequests' finds guestRequestExport and guestRequestPDF, whose names have no
  // plural. Any other area is taken as it is: 'repairTool' finds repairToolExport and
  // repairToolPDF. A full type finds itself.
  const area = asked === 'guestRequests' ? 'guestRequest' : asked
  return reportType === asked || [`${area}Export`, `${area}PDF`].includes(reportType)
}

function requirePattern(body: Fields, field: string, pattern: RegExp): string {
  const value = body.text(field)
  return pattern.test(value) ? value : badRequest(`${field} must look like ${String(pattern)}`)
}

/**
 * Checks the timing and returns every timing field, with null or an empty string where the basis
 * has no use for it. Saving copies the result over the old schedule, so a change from monthly to
 * daily also clears the former repeatDate.
 */
function timingIn(body: Fields) {
  const isRepeating = body.oneOf('isRepeat', ['Y', 'N'] as const) === 'Y'
  const basis = isRepeating ? body.oneOf('repeatBasis', BASES) : undefined
  // Zeros stand for the parts of the date that the basis leaves open. A single report needs a full
  // date such as '2026-03-09 07:00:00', a yearly one month and day as in '0000-01-05 09:00:00',
  // and the others only the time, as in '0000-00-00 07:00:00'. The backslashes are doubled because
  // this is the source text of a RegExp.
  const day = !basis
    ? '[1-9]\\d{3}-\\d\\d-\\d\\d'
    : basis === 'yearly'
      ? '0000-(0[1-9]|1[0-2])-(0[1-9]|[12]\\d|3[01])'
      : '0000-00-00'
  return {
    isRepeat: isRepeating ? 'Y' : 'N',
    repeatBasis: basis ?? '',
    reportDateTime: requirePattern(body, 'reportDateTime', new RegExp(`^${day} \\d\\d:\\d\\d:00$`)),
    reportStartDate: isRepeating ? requirePattern(body, 'reportStartDate', /^\d{4}-\d\d-\d\d$/) : null,
    repeatDate: basis === 'monthly' ? String(body.number('repeatDate')) : null,
    repeatDay:
      basis === 'weekly' ? requirePattern(body, 'repeatDay', /^[01]{7}$/) : body.text('repeatDay', ''),
    step: String(body.number('step')),
  }
}

/**
 * Builds what a save may change. ID, createTime and reportStatus are absent on purpose of the
 * merge below: a paused schedule stays paused when it is saved again. Groups come before users
 * among the recipients, and no addresses at all become null.
 */
function contentOf(body: Fields) {
  const outputAs = body.oneOf('outputAs', OUTPUTS)
  const emails = body.list('recipientEmails').map(String)
  const recipients = body.record('recipients')
  if (outputAs === 'email' && !emails.length) badRequest('an e-mail needs an address')
  return {
    ...timingIn(body),
    reportName: body.text('reportName') || badRequest('reportName is required'),
    reportType: body.text('reportType') || badRequest('reportType is required'),
    zubID: body.number('zubID'),
    timezone: body.text('timeZone'),
    outputAs,
    recipientEmails: emails.join(';') || null,
    recipients: [
      ...recipients.numbers('group').map((ID) => ({ ID, meta: {}, isPublic: 1 })),
      ...recipients.numbers('user').map((ID) => ({ ID })),
    ],
    outputObjectID: outputAs === 'article' ? body.number('outputObjectID') : null,
    meta: body.record('meta').raw,
  }
}

export function reportRoutes(api: Api): void {
  const state = () => reportsOf(api.demo)
  const post = (action: string, handler: (call: Call) => object) =>
    api.post(`report/${action}`, (call) => ({ success: true, ...handler(call) }))
  // Takes the call first and the report second, so that mayRead(call) can serve as a filter. It
  // needs just the zub and the type, which lets a save check content that is not a schedule yet.
  const mayRead =
    ({ userID }: Call) =>
    ({ zubID, reportType }: Pick<DemoSchedule, 'zubID' | 'reportType'>) =>
      mayReport(memberOf(api.demo, userID), zubID, REPORT_TYPES[reportType]?.accessedType)
  const schedulesFor = (call: Call) => state().schedules.filter(mayRead(call))
  // Changing and deleting go through here too, so a schedule that the member may not see is
  // refused as if it did not exist.
  const scheduleWith = (ID: number, call: Call) =>
    schedulesFor(call).find((schedule) => schedule.ID === ID) ?? refuse('schedule not found')

  post('saveReportSchedule', (call) => {
    const { body } = call
    const content = contentOf(body)
    // Checks the new zub and type. For an existing schedule, scheduleWith then checks the old ones
    // as well, so moving it takes access to both.
    if (!mayRead(call)(content)) refuse('no access')
    if (body.has('reportSchedulerID')) {
      return { reportSchedule: Object.assign(scheduleWith(body.number('reportSchedulerID'), call), content) }
    }
    // One above the highest ID: the seeded schedules end at 5, so the next gets 6, and an empty
    // list starts at 1. The same number serves as createTime, which keeps the newest first when
    // sorting.
    const ID = Math.max(0, ...state().schedules.map((schedule) => schedule.ID)) + 1
    const reportSchedule = { ID, createTime: ID, reportStatus: 'active', ...content }
    state().schedules.push(reportSchedule)
    return { reportSchedule }
  })

  post('reportSchedulerList', (call) => {
    const { body, zubID } = call
    const name = body.text('reportName', body.text('q', '')).toLowerCase()
    // The filters yield new arrays, so sorting leaves the order in the state alone.
    const found = schedulesFor(call)
      .filter((schedule) => schedule.zubID === body.number('zubID', zubID))
      .filter((schedule) => !body.has('reportType') || isOfType(schedule, body.text('reportType')))
      .filter(({ outputAs }) => !body.has('outputAs') || outputAs === body.text('outputAs'))
      .filter(({ reportName }) => reportName.toLowerCase().includes(name))
      .sort(SORTS[body.text('sort', '')] ?? SORTS.createTimeDesc)
    if (body.has('count')) return { reportSchedulerList: found.slice(0, body.number('count')) }
    const { entries, ...paging } = pageOf(found, body)
    return { reportSchedulerList: entries, ...paging }
  })

  post('reportSchedulerDetail', (call) => ({
    reportScheduler: scheduleWith(call.body.number('reportSchedulerID'), call),
  }))

  post('changeStatus', (call) => {
    const { body } = call
    scheduleWith(body.number('reportSchedulerID'), call).reportStatus = body.oneOf('status', [
      'active',
      'paused',
    ])
    return {}
  })

  post('deleteReport/:ID', (call) => {
    const { schedules } = state()
    // An unknown ID is refused before splice runs. That matters, because an index of -1 would
    // remove the last schedule.
    schedules.splice(schedules.indexOf(scheduleWith(call.params.number('ID'), call)), 1)
    return {}
  })

  post('reportTypesList', () => ({ reportTypesList: REPORT_TYPES }))

  post('reportFilters', ({ body }) => {
    const reportFilters = filtersOfType(body.text('reportType'))
    return { reportFilters, reportFiltersCount: Object.keys(reportFilters).length }
  })

  post('reportQueueList', (call) => {
    const { body } = call
    const schedules = schedulesFor(call)
    const listType = body.oneOf('listType', ['notification', 'queue', 'analytics'])
    const [first, last] = [body.text('reportDateFrom', ''), body.text('reportDateTo', '')]
    // The end is the start of the day after the last one and is itself excluded, so the same date
    // in both fields covers that whole day. A missing date leaves its side open.
    const [from, to] = [first ? dayOfText(first) : 0, last ? dayOfText(last, 1) : Infinity]
    const timeOf = ({ reportDateTime }: DemoRun) => new Date(reportDateTime ?? 0).getTime() / 1000
    const outputOf = ({ schedulerID }: DemoRun) =>
      schedules.find(({ ID }) => ID === schedulerID)?.outputAs ?? ''
    // Date texts run from year to second with leading zeros, so comparing them as text sorts by
    // time, latest first.
    const runs = state()
      .runs.filter(({ schedulerID }) => schedules.some(({ ID }) => ID === schedulerID))
      .filter(({ schedulerID }) => schedulerID === body.number('reportSchedulerID', schedulerID))
      .filter((run) => !body.has('outputAs') || outputOf(run) === body.text('outputAs'))
      .filter((run) => timeOf(run) >= from && timeOf(run) < to)
      .sort((a, b) => String(b.reportDateTime).localeCompare(String(a.reportDateTime)))
    if (listType !== 'analytics') return { reportQueueList: runs.slice(0, body.number('limit', runs.length)) }
    const scheduleReports = Object.fromEntries(
      schedules.map(({ ID, reportName, reportType }) => [
        String(ID),
        { reportName, reportType, fileTitle: `${reportName}.csv` },
      ]),
    )
    // For analytics, name and file title are given once for each schedule instead of in each run,
    // and the limit is not applied.
    return {
      reportQueueList: {
        scheduleQueue: runs.map(({ reportName: _name, fileTitle: _title, ...run }) => run),
        scheduleReports,
      },
    }
  })

  // Open, because a viewer cannot send headers.
  api.open.get('report/download', ({ query, response }) => {
    const run = state().runs.find(({ ID }) => ID === query.number('reportQueueID'))
    if (!run) throw new Refusal(404, { success: false, error: 'report not found' })
    response.attachment(query.text('title', 'report.csv')).type('csv')
    response.send(`\uFEFFReport;Time\n${run.reportName};${run.reportDateTime}\n`)
  })
}
