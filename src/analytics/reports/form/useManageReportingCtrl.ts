/*
 * Holds the state of the form in which a report schedule is created or changed. Loading fills
 * source and form, either from the stored schedule or from the preset. The form's report type then
 * decides which filter definitions and which other schedules are fetched. Submitting validates
 * first, then builds the body from form, source and definitions and sends it. Errors stay hidden
 * until the first attempt to submit and follow the input from then on.
 */
import { computed, proxyRefs, ref, shallowRef, watch } from 'vue'
import type { NewEntry } from '@/common/sending/newEntry'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { useInputGuard } from '@/common/form/useInputGuard'
import { readAgain } from '@/common/sending/readAgain'
import { useLoadOnce } from '@/core/http/useLoad'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import type { ReportPresetRecord } from '@/tasks/pdf/report'
import { reportApi } from '../reportApi'
import type { ReportScheduleRecord } from '../schedule'
import { useReportTypes } from '../useReportTypes'
import { reportInWords } from './inWords'
import { saveBodyOf } from './saveBody'
import {
  loadedSchedule,
  newSchedule,
  renewedTiming,
  type ScheduleForm,
  type ScheduleSource,
} from './scheduleForm'
import { errorsOf, hasErrors } from './validation'

export interface SavedReport {
  reportSchedule?: ReportScheduleRecord
}

/**
 * Describes how to find a schedule that has been stored since the known ones were listed. Known
 * IDs 4 and 9 give 9, an empty list gives 0, and a list that has not loaded leaves newestID
 * undefined.
 */
const newestSchedules = (known?: readonly ReportScheduleRecord[]): NewEntry<SavedReport, ScheduleForm> => ({
  newestID: known && Math.max(0, ...known.map(({ ID }) => ID)),
  async read({ reportType }) {
    // The form has not loaded.
    if (!reportType) return undefined
    const schedules = await reportApi.reportSchedulerList({ reportType })
    return schedules.map((one) => ({
      ID: one.ID,
      // Names are compared trimmed because saveBodyOf sends them trimmed.
      isSame: ({ reportName }) => one.reportName.trim() === reportName.trim(),
      title: one.reportName,
      saved: { reportSchedule: one },
    }))
  },
})

/**
 * The preset's own zub comes first, then the present one. An ID that is not in the list gives an
 * empty timezone.
 */
function zubOf({ zubID = zubGlobals.zub?.ID ?? 0 }: ReportPresetRecord) {
  return { ID: zubID, timezone: zubs.get()[zubID]?.timezone ?? '' }
}

export function useManageReportingCtrl(request: ReportPresetRecord, onSaved: (saved: SavedReport) => void) {
  const form = ref<ScheduleForm>()
  const source = shallowRef<ScheduleSource>()
  const input = useInputGuard(() => form.value ?? {}, {
    inWords: (values) => (form.value ? reportInWords({ ...form.value, ...values }) : []),
    // Gives new timing only for a new report whose run time nobody has chosen and whose shown time
    // has passed.
    byClock: () => form.value && source.value && renewedTiming(form.value, source.value),
  })

  const load = useLoadOnce(async () => {
    const zub = zubOf(request)
    const start = request.reportID
      ? loadedSchedule(await reportApi.reportSchedulerDetail(request.reportID), request, zub)
      : newSchedule(request, zub)
    // Whoever has asked twice may be writing by now.
    if (form.value) return
    // Set before the form, so that whatever reacts to the form finds its source too. Filling the
    // form also sets the report type, which makes the watcher below reload the filters.
    source.value = start.source
    input.fill(() => (form.value = start.form))
  })

  const types = useReportTypes()
  const reportType = computed(() => form.value?.reportType ?? '')
  const filters = useLoadOnce(async () =>
    reportType.value ? reportApi.reportFiltersList(reportType.value) : [],
  )
  // The present ones stay meanwhile: what has been entered is read by them.
  watch(reportType, filters.reload)
  // Empty until the filters have loaded. Validation then passes over the filters, as it checks
  // only those with a definition.
  const definitions = computed(() => filters.data.value ?? [])

  /** The other schedules of the same type. */
  const others = useLoadOnce(async () => {
    // Without a type nothing is requested. The await below takes the plain empty list as well as
    // the promise.
    const ofType = reportType.value ? reportApi.reportSchedulerList({ reportType: reportType.value }) : []
    return (await ofType).filter(({ ID }) => ID !== request.reportID)
  }, reportType)

  const submitted = ref(false)
  const errors = computed(() =>
    submitted.value && form.value && source.value
      ? errorsOf(form.value, source.value, definitions.value)
      : { filters: {} },
  )

  const saving = useFormSubmit({
    isValid() {
      // Must come before errors is read: until it is set, errors is empty and any form would pass.
      submitted.value = true
      return !hasErrors(errors.value)
    },
    async catchUp() {
      // A new report has no stored state to read again.
      if (!request.reportID || !form.value) return
      const schedule = await readAgain(reportApi.reportSchedulerDetail(request.reportID))
      input.catchUp(loadedSchedule(schedule, request, zubOf(request)).form)
    },
    // Only a new report could be stored twice. The schedules listed earlier show which IDs were
    // already there.
    newest: () => (request.reportID ? undefined : newestSchedules(others.data.value)),
    async send(arrived) {
      // isValid lets a form that has not loaded through, since errors is empty then as well. This
      // stops it.
      if (!form.value || !source.value) throw new Error('The form has not loaded')
      const body = saveBodyOf(form.value, source.value, definitions.value)
      // The ID of an entry that has arrived is put over the body, so the request names that
      // schedule instead of asking for another.
      return reportApi.saveReportSchedule({ ...body, ...(arrived && { reportSchedulerID: arrived.ID }) })
    },
    leave: onSaved,
  })

  // Unwraps the refs for the caller, who reads form without .value. Destructuring the result would
  // lose that link.
  return proxyRefs({
    form,
    source,
    load,
    types,
    filters,
    definitions,
    others,
    errors,
    submit: saving.submit,
    isSaving: saving.isSaving,
  })
}
