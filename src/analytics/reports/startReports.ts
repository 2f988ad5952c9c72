/*
 * Connects the report dialogs with the form for schedules: once `startReports` has run, `report`
 * holds the function that opens it. That function also confirms a save with a toast, whoever
 * opened the form.
 */
import { t } from '@/i18n/lang'
import { report, type ReportPresetRecord } from '@/tasks/pdf/report'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'
import { toast } from '@/ui/toast/toast'

/**
 * The form's code is loaded through a dynamic import, apart from the start-up code.
 */
const ScheduleDialog = lazyDialog(() => import('./form/ScheduleDialog.vue'))

function open(request: ReportPresetRecord): DialogHandle<object> {
  const dialog: DialogHandle<object> = dialogs.open(ScheduleDialog, { request })
  void unlessDismissed(dialog).then((saved) => {
    // A dismissed form shows nothing; a `reportID` in the request means that an existing schedule
    // was edited.
    if (saved) toast.show(request.reportID ? t('Report saved', 'report') : t('Report scheduled', 'report'))
  })
  return dialog
}

/** A start-up step: every export and PDF dialog can hand its choices over to a schedule. */
export function startReports(): void {
  report.setScheduler(open)
}
