import { computed, proxyRefs, reactive, ref, shallowRef } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { downloadFileToDevice } from '@/core/files/downloadFileToDevice'
import { ajax } from '@/core/http/ajax'
import { fontSizesOf, optionsOf, startOptions, type PdfDefaults, type PdfSubject } from './pdfOptions'
import { report } from './report'

export function useTasksPdfCtrl(subject: PdfSubject, onDone: () => void) {
  const { type, filters, zubID, checklist, sections = [], isDetailView, canScheduleReport } = subject
  const pdfOption = reactive(startOptions())
  const defaults = shallowRef<PdfDefaults>()
  const fontSizes = computed(() => (defaults.value ? fontSizesOf(defaults.value) : []))
  /** An index of `fontSizes`. */
  const size = ref(1)
  const isLoading = ref(true)

  ajax<{ pdfOption?: PdfDefaults } | null>('pdf/getDefaultPDFSettings')
    .post({ zubID })
    .then((answer) => {
      defaults.value = answer?.pdfOption
      Object.assign(pdfOption, optionsOf(defaults.value?.tasks))
    })
    // The start options serve as well, and the server then picks the font size.
    .catch(() => undefined)
    .finally(() => (isLoading.value = false))

  const printSettings = () => ({
    taskID: filters.taskID,
    dayID: filters.dayID,
    pdfOption: { ...pdfOption, fontSize: fontSizes.value[size.value] },
    header: defaults.value?.header ?? {},
    footer: defaults.value?.footer ?? {},
  })

  function schedule(): void {
    onDone()
    report.open({ reportType: 'taskPDF', meta: { filters: printSettings() } })
  }

  const { run: submit, isBusy } = useAction(async () => {
    await downloadFileToDevice(isDetailView ? 'tasks2/showPDFVersion' : 'tasks2/showListPDFVersion', {
      ...printSettings(),
      canScheduleReport,
      type,
      filters,
      hasChecklist: checklist !== undefined,
      checklist,
      sections: Object.fromEntries(sections.map((name) => [name, name])),
    })
    onDone()
  })

  return proxyRefs({ pdfOption, fontSizes, size, isLoading, submit, isBusy, schedule })
}
