/*
 * Decides which fields of a schedule form are in error and with what text. missingFields answers
 * for each field whether it is required now and still empty. errorsOf turns those answers into
 * messages and adds the unfinished filters and a run time that has passed. A field without an
 * error has no key in the result, which hasErrors relies on when it counts keys.
 */
import { t } from '@/i18n/lang'
import type { FilterDefinition } from '../reportApi'
import { isComplete } from './extraFilter'
import { isLate, type ScheduleForm, type ScheduleSource } from './scheduleForm'

type ErrorField =
  | 'reportName'
  | 'duration'
  | 'fromDate'
  | 'groupBy'
  | 'article'
  | 'email'
  | 'recipients'
  | 'reportDate'
  | 'reportStartDate'
  | 'reportTime'
  | 'weekdays'

export interface FormErrors extends Partial<Record<ErrorField, string>> {
  /** By filter key. */
  filters: Record<string, string>
}

function missingFields(form: ScheduleForm, source: ScheduleSource): Record<ErrorField, boolean> {
  const { repeat, outputAs, duration } = form
  // A housekeeping report is saved with its meta unchanged, so its content is not checked.
  const showsContent = !source.isHskReport
  return {
    reportName: !form.reportName.trim(),
    duration: showsContent && !duration,
    fromDate: showsContent && duration === 'custom' && !(form.fromDate && form.toDate),
    groupBy: showsContent && source.isOfChecklists && !form.groupBy,
    article: outputAs === 'article' && !form.articleID,
    email: outputAs === 'email' && !form.emails.some((address) => address.trim()),
    recipients: outputAs === 'handover' && !form.recipients.length,
    reportDate: repeat === 'once' && !form.reportDate,
    reportStartDate: repeat !== 'once' && !form.reportStartDate,
    reportTime: !form.reportTime,
    weekdays: repeat === 'weekly' && !form.weekdays.includes(true),
  }
}

/** What keeps the report from being scheduled. The repeat fields count only while it repeats. */
export function errorsOf(
  form: ScheduleForm,
  source: ScheduleSource,
  definitions: readonly FilterDefinition[],
): FormErrors {
  const text = t('This field is required!', 'tasks')
  const isOpen = (filter: ScheduleForm['filters'][number]) => {
    // A filter whose type is not among the definitions cannot be judged and does not block saving.
    const definition = definitions.find(({ key }) => key === filter.key)
    return definition && !isComplete(definition, filter)
  }
  const missing = Object.entries(missingFields(form, source)).filter(([, isMissing]) => isMissing)
  // Stored reports are exempt, so an old single run can still be edited. A missing day or time
  // counts as 0, hence as long past, and sets this too. For a missing time the "required" text
  // replaces it, as the missing fields are spread later.
  const neverRuns = !source.ID && form.repeat === 'once' && isLate(form, source)
  return {
    ...(neverRuns && { reportTime: t('Please choose a time in the future.', 'tasks') }),
    ...Object.fromEntries(missing.map(([field]) => [field, text])),
    filters: source.isHskReport
      ? {}
      : Object.fromEntries(form.filters.filter(isOpen).map(({ key }) => [key, text])),
  }
}

/**
 * Counts keys, not texts: a field set to undefined would count as an error.
 */
export const hasErrors = ({ filters, ...fields }: FormErrors): boolean =>
  Object.keys(fields).length + Object.keys(filters).length > 0
