/*
 * Leads the member through an import: choosing the type, uploading the file, reviewing the rows
 * and, if any of them has a problem, confirming a warning. `next` does the work of the present
 * step and moves on only if that succeeds; `back` returns to the step before. Sending the file
 * fills the rows and columns, and the confirmations in those rows decide what is saved. The rows
 * of the last attempt are remembered, so that another attempt can leave out what has arrived.
 */
import { computed, proxyRefs, ref, shallowRef, watch } from 'vue'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { useInputGuard } from '@/common/form/useInputGuard'
import { uploads } from '@/common/uploads/uploads'
import { errorHandler } from '@/core/errors/errorHandler'
import { useAction } from '@/core/errors/useAction'
import { saveSpreadsheet } from '@/core/files/spreadsheetFile'
import { t } from '@/i18n/lang'
import { isRecord } from '@/lib/wire'
import { newestImport } from '../form/newestAssets'
import { requiredText } from '../form/validation'
import { importApi, type CustomColumn, type ImportRow, type ImportTarget } from './importApi'
import { reviewOf, type ReviewRow } from './review'

/** The server says why it refuses a file. */
function showRefusal(failure: unknown): void {
  // The reason is used only if it is a string. Any other shape of failure leaves the text
  // undefined.
  const reason = isRecord(failure) && isRecord(failure.data) ? failure.data.error : undefined
  errorHandler.errorMessage(failure, { text: typeof reason === 'string' ? reason : undefined })
}

export function useAssetImportCtrl(zubID: number, onImported: () => void) {
  const step = ref<'type' | 'file' | 'review' | 'warning'>('type')
  const assetTypeOption = ref<ImportTarget['assetTypeOption']>('multiple-types')
  const assetTypeID = ref<number | null>(null)
  const rows = ref<ReviewRow[]>([])
  const columns = shallowRef<CustomColumn[]>([])
  const confirmed = computed(() => rows.value.filter(({ isConfirmed }) => isConfirmed).map(({ row }) => row))

  const uploadApi = uploads.getApi('assetManagement/attachment', { zubID })
  /** Why the present step cannot be left. */
  const error = ref('')
  watch([step, assetTypeID, () => uploadApi.uploaded], () => (error.value = ''))

  const hasOneType = () => assetTypeOption.value === 'select-type'
  // The type goes along only with "select-type", so one that was picked before the member switched
  // to several types is not sent.
  const target = (): ImportTarget => ({
    zubID,
    assetTypeOption: assetTypeOption.value,
    assetTypeID: hasOneType() ? (assetTypeID.value ?? undefined) : undefined,
  })

  const loadSampleFile = useAction(async () => {
    await saveSpreadsheet('Assets import sample file', await importApi.loadAssetSampleFile(target()))
  })

  async function sendFile(): Promise<void> {
    if (!uploadApi.uploadIsReady()) return uploadApi.notReadyAlert()
    if (!uploadApi.ticket || !uploadApi.uploaded.length) {
      error.value = t('Please upload a file.', 'asset')
      return
    }
    const found = await importApi.importAssets(target(), uploadApi.ticket)
    if (!found.length) {
      error.value = t('The file holds no assets.', 'asset')
      return
    }
    // With a single type the first row speaks for all of them. With several types no type is
    // named.
    columns.value = await importApi.allCustomFieldsColumns(
      zubID,
      hasOneType() ? found[0]?.assetTypeID : undefined,
    )
    rows.value = found.map((row) => reviewOf(row, assetTypeOption.value))
    // The step changes last. If one of the requests fails, the member stays at the file and does
    // not see a review without its rows or columns.
    step.value = 'review'
  }

  // These are the choices that the guard watches: the type, and for each row whether it is
  // confirmed.
  const chosen = () => ({
    type: assetTypeID.value,
    rows: rows.value.map(({ isConfirmed }) => isConfirmed),
  })
  useInputGuard(chosen, { uploads: uploadApi })
  let sent: readonly ImportRow[] = []
  const { submit, isSaving } = useFormSubmit({
    newest: () => newestImport(sent.map(({ name }) => name)),
    async send(arrived) {
      // Rows are compared by identity. If A and B were sent and have arrived, and C has been
      // confirmed since, only C goes out. If nothing has arrived, all confirmed rows are sent.
      const missing = confirmed.value.filter((row) => !arrived || !sent.includes(row))
      // This is set before the request, because the search for the newest import takes its names
      // from here, also when the request fails.
      sent = confirmed.value
      if (missing.length) await importApi.saveAssets(zubID, missing)
    },
    onFailure: showRefusal,
    leave: onImported,
  })

  const next = useAction(async () => {
    if (step.value === 'type') {
      if (hasOneType() && !assetTypeID.value) error.value = requiredText(t('Asset type', 'asset'))
      else step.value = 'file'
    } else if (step.value === 'file') {
      await sendFile()
    } else if (step.value === 'review' && rows.value.some(({ problems }) => problems.length)) {
      // The problems of all rows count, including those that are not confirmed.
      step.value = 'warning'
    } else {
      // Reached from the warning, or straight from a review in which no row has a problem.
      await submit()
    }
  }, showRefusal)

  function back(): void {
    // The first step leads back to itself.
    step.value = ({ type: 'type', file: 'type', review: 'file', warning: 'review' } as const)[step.value]
  }

  return proxyRefs({
    step,
    assetTypeOption,
    assetTypeID,
    uploadApi,
    rows,
    columns,
    confirmed,
    error,
    loadSampleFile: proxyRefs(loadSampleFile),
    next: next.run,
    isBusy: computed(() => next.isBusy.value || isSaving.value),
    back,
  })
}
