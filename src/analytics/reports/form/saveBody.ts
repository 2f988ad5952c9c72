import { recipientsToJson } from '@/shell/recipients/recipientSet'
import { formatDate, LZ } from '@/lib/dates/format'
import { toDate } from '@/lib/dates/stamps'
import type { FilterDefinition } from '../reportApi'
import { exportParamsOf, filtersOf } from '../reportMeta'
import { dayTextOf, toWireFilter } from './extraFilter'
import { hasExportParams, type ScheduleForm, type ScheduleSource } from './scheduleForm'

const dayOf = (stamp: number | null) => {
  const date = toDate(stamp)
  return date ? formatDate(date, 'YYYY-MM-DD') : ''
}

function runDay({ repeat, reportDate, reportMonth, reportDay }: ScheduleForm): string {
  if (repeat === 'once') return dayOf(reportDate)
  return repeat === 'yearly' ? `0000-${LZ(reportMonth)}-${LZ(reportDay)}` : '0000-00-00'
}

function repeatDetails(form: ScheduleForm) {
  const { repeat, monthMode, weekdays, repeatDate, reportWeek, reportWeekDay } = form
  if (repeat === 'weekly') return { repeatDay: weekdays.map((isChosen) => (isChosen ? '1' : '0')).join('') }
  if (repeat !== 'monthly') return {}
  return monthMode === 'fixedDay' ? { repeatDate } : { repeatDate: reportWeek, repeatDay: reportWeekDay }
}

/** What the form shows, over what the report has held before. */
function metaOf(form: ScheduleForm, source: ScheduleSource, definitions: readonly FilterDefinition[]) {
  const { meta, isHskReport, isOfChecklists, columns } = source
  if (isHskReport) return meta
  const filters = filtersOf(meta)
  const isCustom = form.duration === 'custom'
  const fromDate = isCustom ? dayTextOf(form.fromDate) : ''
  const toDay = isCustom ? dayTextOf(form.toDate) : ''
  return {
    ...meta,
    filters: {
      ...filters,
      duration: form.duration,
      fromDate,
      toDate: toDay,
      ...(hasExportParams(meta) && {
        exportParams: { ...exportParamsOf(meta), startDate: fromDate, endDate: toDay },
      }),
      reportColumns: columns.length ? form.columns : (filters.reportColumns ?? []),
      ...(isOfChecklists && { groupBy: form.groupBy }),
    },
    reportFilterDetails: form.filters.map((filter) =>
      toWireFilter(
        definitions.find(({ key }) => key === filter.key),
        filter,
      ),
    ),
  }
}

/** The request that stores a schedule. */
export function saveBodyOf(
  form: ScheduleForm,
  source: ScheduleSource,
  definitions: readonly FilterDefinition[],
) {
  const isRepeating = form.repeat !== 'once'
  const outputAs = form.outputAs || 'email'
  const emails = form.emails.map((address) => address.trim()).filter(Boolean)
  const time = toDate(form.reportTime)
  return {
    reportName: form.reportName.trim(),
    reportType: form.reportType,
    timeZone: source.timezone,
    zubID: source.zubID,
    isRepeat: isRepeating ? 'Y' : 'N',
    ...(isRepeating && { repeatBasis: form.repeat }),
    step: form.step || 1,
    outputAs,
    recipientEmails: { email: emails, handover: [] }[outputAs] ?? null,
    recipients: recipientsToJson(outputAs === 'handover' ? form.recipients : []),
    ...(source.ID && { reportSchedulerID: source.ID }),
    meta: metaOf(form, source, definitions),
    ...(outputAs === 'article' && { outputObjectID: form.articleID }),
    ...(isRepeating && { reportStartDate: dayOf(form.reportStartDate) }),
    reportDateTime: `${runDay(form)} ${time ? formatDate(time, 'HH:mm') : '00:00'}:00`,
    ...repeatDetails(form),
  }
}
