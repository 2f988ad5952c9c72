import { ref, watch } from 'vue'
import type { AssetRecord } from '@/common/assets/assetRecord'
import { useAction } from '@/core/errors/useAction'
import { appHistory } from '@/core/navigation/appHistory'
import { t } from '@/i18n/lang'
import { toDate, toStamp } from '@/lib/dates/stamps'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { notANumberText, parseAmount } from '../assetFacts'
import { carriedWarning } from './carriedWarning'
import { measurementApi } from './measurementApi'

export function useAddMeasurement() {
  const quantity = ref('')
  const measurementTime = ref<number | null>(toStamp(new Date()))
  /** What is wrong with the reading, in our words or the server's. */
  const error = ref('')
  watch([quantity, measurementTime], () => (error.value = ''))
  const guard = useLossPreventer({ isDirty: () => quantity.value !== '' })

  const { run: submit, isBusy } = useAction(async (asset: AssetRecord) => {
    const value = parseAmount(quantity.value)
    if (value === undefined || !asset.counterUnit) {
      error.value = asset.counterUnit ? notANumberText() : t('This asset has no measurement unit.', 'asset')
      return
    }
    const verdict = await measurementApi.saveMeasurement(
      asset,
      value,
      toDate(measurementTime.value) ?? new Date(),
    )
    if (verdict.error) {
      error.value = verdict.error
      return
    }
    if (verdict.warningMessage) carriedWarning.leave(asset.ID, verdict.warningMessage)
    guard.unWatch()
    await appHistory.leaveTo(`/assets/detail/${asset.ID}`)
  })

  return { quantity, measurementTime, error, submit, isBusy }
}
