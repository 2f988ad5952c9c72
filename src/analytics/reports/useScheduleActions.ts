/*
 * Bundles editing, pausing and removing a schedule for any view that shows one. Each action sends
 * its request through `useItemAction`, and the view supplies what differs: how to reload, what to
 * ask before removal and, if needed, where to go afterwards.
 */
import { ifGone } from '@/common/sending/ifGone'
import { useItemAction } from '@/common/item/useItemAction'
import { rootBus } from '@/lib/rootBus'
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
  formOptions?: () => ReportPresetRecord
  /** Leads on from a schedule that is gone. */
  leave?: () => unknown
}

/** What a member can do with a schedule, wherever it shows. */
export function useScheduleActions({ reload, question, formOptions, leave }: Actions) {
  return {
    edit: useItemAction({
      // The options are spread last, so a `reportID` among them would win over the schedule's own.
      send: ({ ID }: ReportScheduleRecord) => openScheduleForm({ reportID: ID, ...formOptions?.() }),
      // Closing the form without saving changes nothing, so no reload follows.
      after: (_, isSaved) => isSaved && reload(),
    }),
    pause: useItemAction({
      // Sends the state to reach, the opposite of the present one.
      send: ({ ID, isPaused }: ReportScheduleRecord) =>
        reportApi.pauseReport(ID, isPaused ? 'active' : 'paused'),
      after: reload,
    }),
    remove: useItemAction({
      ask: (schedule: ReportScheduleRecord) => askToConfirm({ ...question(schedule), danger: true }),
      send: ({ ID }) => reportApi.deleteReport(ID),
      // Asks for the schedule itself to learn whether it still exists; `reportSchedulerDetail`
      // throws when the answer holds none.
      findOut: ({ ID }) => ifGone(reportApi.reportSchedulerDetail(ID)),
      after(schedule) {
        rootBus.emit('itemRemoved', schedule)
        return leave || reload()
      },
      leave,
    }),
  }
}
