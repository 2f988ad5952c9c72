/*
 * Builds the request that stores a schedule from the form and from the source it was opened with.
 * saveBodyOf writes the timing and delivery fields, while metaOf merges the report's content into
 * the stored meta. The content is first compared with what contentOf reads from that same meta, so
 * that untouched parts go back as they were stored. The formats for days and repetition are the
 * ones that timingOf reads back when the report is opened again.
 */
import { recipientsToJson } from '@/shell/recipients/recipientSet'
import { formatDate, LZ } from '@/lib/dates/format'
import { toDate } from '@/lib/dates/stamps'
import type { FilterDefinition } from '../reportApi'
import { entriesOf, exportParamsOf, filtersOf, textOf, type ReportMeta } from '../reportMeta'
import { dayTextOf, storedFilterEntries, toExtraFilter, toWireFilter } from './extraFilter'
import { contentOf, hasExportParams, type ScheduleForm, type ScheduleSource } from './scheduleForm'

/**
 * No day gives an empty text.
 */
const dayOf = (stamp: number | null) => {
  const date = toDate(stamp)
  return date ? formatDate(date, 'YYYY-MM-DD') : ''
}

/**
 * Only a single run has a full date. A yearly one has zeros for the year, and the others have
 * zeros throughout, as their days go into repeatDetails or follow from the start date.
 */
function runDay({ repeat, reportDate, reportMonth, reportDay }: ScheduleForm): string {
  if (repeat === 'once') return dayOf(reportDate)
  return repeat === 'yearly' ? `0000-${LZ(reportMonth)}-${LZ(reportDay)}` : '0000-00-00'
}

/**
 * Weekly days become seven digits from Monday on: Monday and Wednesday give "1010000". For a
 * monthly report repeatDate has two meanings: alone it is the day of the month, together with
 * repeatDay it is the week. So 5 with 1 is the last Monday. timingOf tells the two apart by
 * whether both are above zero, so a fixed day must not send a repeatDay.
 */
function repeatDetails(form: ScheduleForm) {
  const { repeat, monthMode, weekdays, repeatDate, reportWeek, reportWeekDay } = form
  if (repeat === 'weekly') return { repeatDay: weekdays.map((isChosen) => (isChosen ? '1' : '0')).join('') }
  if (repeat !== 'monthly') return {}
  return monthMode === 'fixedDay' ? { repeatDate } : { repeatDate: reportWeek, repeatDay: reportWeekDay }
}

/**
 * Compares the JSON texts, so the order of keys and of list entries counts. Filters compare well
 * because newFilter and toExtraFilter set their keys in the same order.
 */
const isSame = (one: unknown, other: unknown) => JSON.stringify(one) === JSON.stringify(other)

function spanOf({ duration, fromDate, toDate }: ScheduleForm, meta: ReportMeta) {
  // Days count only for a custom span. With any other duration both are emptied, here and in the
  // export's own parameters, so that earlier days do not outlive the change.
  const isCustom = duration === 'custom'
  const [first, last] = isCustom ? [dayTextOf(fromDate), dayTextOf(toDate)] : ['', '']
  return {
    duration,
    fromDate: first,
    toDate: last,
    ...(hasExportParams(meta) && {
      exportParams: { ...exportParamsOf(meta), startDate: first, endDate: last },
    }),
  }
}

/** The columns that the form does not offer stay in the report. */
function columnsOf({ columns }: ScheduleForm, { meta, columns: offered }: ScheduleSource) {
  const IDs = offered.map(({ uniqueId }) => String(uniqueId))
  // With "1" and "9" stored, "1" and "2" offered and "2" chosen, the result is "9", "2". IDs may
  // be numbers or strings, so they are compared as text.
  return [...entriesOf(filtersOf(meta).reportColumns).filter((ID) => !IDs.includes(textOf(ID))), ...columns]
}

/** What the member has changed, over what the report has held before: that may say more than the form can show. */
function metaOf(form: ScheduleForm, source: ScheduleSource, definitions: readonly FilterDefinition[]) {
  const { meta, isHskReport, isOfChecklists } = source
  if (isHskReport) return meta
  // The same function has filled the form, so a field nobody has touched compares equal here. A
  // new report starts with all offered columns chosen, which differs from a meta that names none,
  // and so they are written.
  const opened = contentOf(source)
  const isKept = (...fields: (keyof typeof opened)[]) =>
    fields.every((field) => isSame(form[field], opened[field]))
  const filters = filtersOf(meta)
  const stored = storedFilterEntries(meta)
  // A new report names its days even when it has none.
  const keepsSpan = isKept('duration', 'fromDate', 'toDate') && (source.ID ?? filters.fromDate)
  return {
    ...meta,
    filters: {
      ...filters,
      ...(!keepsSpan && spanOf(form, meta)),
      reportColumns: isKept('columns') ? (filters.reportColumns ?? []) : columnsOf(form, source),
      ...(isOfChecklists && { groupBy: form.groupBy }),
    },
    reportFilterDetails: form.filters.map((filter) => {
      // Stays undefined when the type is no longer offered or the definitions have not loaded.
      // toWireFilter then passes the value on unconverted.
      const definition = definitions.find(({ key }) => key === filter.key)
      // A filter that still reads like a stored entry is sent as that entry, with any further
      // fields it has. Only a changed or added one is built anew.
      return stored.find((entry) => isSame(toExtraFilter(entry), filter)) ?? toWireFilter(definition, filter)
    }),
  }
}

/** The request that stores a schedule. */
export function saveBodyOf(
  form: ScheduleForm,
  source: ScheduleSource,
  definitions: readonly FilterDefinition[],
) {
  const isRepeating = form.repeat !== 'once'
  // An empty output counts as email. This decides recipientEmails below: the addresses for email,
  // an empty list for handover, null for any other output.
  const outputAs = form.outputAs || 'email'
  // The form keeps a blank address as an empty input, which must not be sent.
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
    recipients: recipientsToJson(form.recipients),
    ...(source.ID && { reportSchedulerID: source.ID }),
    meta: metaOf(form, source, definitions),
    ...(outputAs === 'article' && { outputObjectID: form.articleID }),
    ...(isRepeating && { reportStartDate: dayOf(form.reportStartDate) }),
    reportDateTime: `${runDay(form)} ${time ? formatDate(time, 'HH:mm') : '00:00'}:00`,
    ...repeatDetails(form),
  }
}
