import { useAction } from '@/core/errors/useAction'
import type { ReportPresetRecord } from '@/tasks/pdf/report'
import { askToConfirm, type Question } from '@/ui/dialogs/askToConfirm'
import { openScheduleForm } from './openScheduleForm'
import { reportApi } from './reportApi'
import type { ReportScheduleRecord } from './schedule'

interface Actions {
  /** After each change. */
  reload: () => unknown
  question: (schedule: ReportScheduleRecord) => Omit<Question, 'danger'>
  /** What the form is told besides the schedule. */
  formOptions?: (schedule: ReportScheduleRecord) => ReportPresetRecord
}

/** What a member can do with a schedule, wherever it is listed. */
export function useScheduleActions({ reload, question, formOptions }: Actions) {
  const { run: edit } = useAction(async (schedule: ReportScheduleRecord) => {
    if (await openScheduleForm({ reportID: schedule.ID, ...formOptions?.(schedule) })) await reload()
  })
  const { run: pause, isBusy: isPausing } = useAction(async ({ ID, isPaused }: ReportScheduleRecord) => {
    await reportApi.pauseReport(ID, isPaused ? 'active' : 'paused')
    await reload()
  })
  const { run: remove } = useAction(async (schedule: ReportScheduleRecord) => {
    if (!(await askToConfirm({ ...question(schedule), danger: true }))) return
    await reportApi.deleteReport(schedule.ID)
    await reload()
  })
  return { edit, pause, isPausing, remove }
}
