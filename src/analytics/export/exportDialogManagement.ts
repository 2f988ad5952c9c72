/*
 * Opens the three export dialogs for a statistic table and lists them as menu actions. Each action
 * calls the subject function only when it is run, so the dialog gets the table as it is at that
 * moment and not as it was when the menu was built.
 */
import { CalendarClock, Download, Printer } from 'lucide'
import { t } from '@/i18n/lang'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { maySchedule } from '../screenAccess'
import DataExportSheet from './DataExportSheet.vue'
import type { ExportSubject } from './exportSubject'
import PdfExportSheet from './PdfExportSheet.vue'
import ScheduleExportSheet from './ScheduleExportSheet.vue'

/** The dialogs by which a statistic table is exported. */
export const exportDialogManagement = {
  xls: (subject: ExportSubject) => void dialogs.open(DataExportSheet, { subject }),
  pdf: (subject: ExportSubject) => void dialogs.open(PdfExportSheet, { subject }),
  schedule: (subject: ExportSubject) => void dialogs.open(ScheduleExportSheet, { subject }),

  /** What a table's menu offers. */
  actions: (subject: () => ExportSubject): MenuAction[] => [
    { label: t('Export', 'tasks'), icon: Download, run: () => exportDialogManagement.xls(subject()) },
    { label: t('Create PDF', 'pdf'), icon: Printer, run: () => exportDialogManagement.pdf(subject()) },
    ...(maySchedule()
      ? [
          {
            label: t('Schedule report', 'pdf'),
            icon: CalendarClock,
            // The right to schedule is asked when the actions are listed, so without it the entry
            // is absent, not disabled.
            run: () => exportDialogManagement.schedule(subject()),
          },
        ]
      : []),
  ],
}
