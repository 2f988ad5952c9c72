import { report, type ReportPresetRecord } from '@/tasks/pdf/report'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'

/** Whether the member has saved the form. */
export async function openScheduleForm(preset: ReportPresetRecord): Promise<boolean> {
  const form = report.open(preset)
  return form !== undefined && (await unlessDismissed(form)) !== undefined
}
