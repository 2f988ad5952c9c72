/*
 * Holds the state of the PDF sheet for one item or one list and turns it into a download or a
 * schedule. Both ways start from printSettings, which joins the item's keys with the options
 * chosen through usePdfSettings.
 */
import { proxyRefs } from 'vue'
import { usePdfSettings } from '@/common/pdf/usePdfSettings'
import { useAction } from '@/core/errors/useAction'
import { downloadFileToDevice } from '@/core/files/downloadFileToDevice'
import { startOptions, type PdfSubject } from './pdfOptions'
import { report } from './report'

export function useTasksPdfCtrl(subject: PdfSubject, onDone: () => void) {
  const { type, filters, zubID, checklist, sections = [], isDetailView, canScheduleReport } = subject
  const { pdfOption, fontSizes, size, isLoading, settings } = usePdfSettings({
    zubID,
    part: 'tasks',
    start: startOptions(),
  })

  const printSettings = () => ({ taskID: filters.taskID, dayID: filters.dayID, ...settings() })

  function schedule(): void {
    onDone()
    report.open({ reportType: 'taskPDF', meta: { filters: printSettings() } })
  }

  const { run: submit, isBusy } = useAction(async () => {
    // The section names become an object keyed by themselves: ['a', 'b'] is sent as { a: 'a', b:
    // 'b' }, and a subject without sections sends an empty object.
    await downloadFileToDevice(isDetailView ? 'tasks2/showPDFVersion' : 'tasks2/showListPDFVersion', {
      ...printSettings(),
      canScheduleReport,
      type,
      filters,
      hasChecklist: checklist !== undefined,
      checklist,
      sections: Object.fromEntries(sections.map((name) => [name, name])),
    })
    // A failed download rejects the await above, so this is not reached then.
    onDone()
  })

  return proxyRefs({ pdfOption, fontSizes, size, isLoading, submit, isBusy, schedule })
}
