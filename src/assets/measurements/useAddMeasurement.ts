import { ref, watch } from 'vue'
import type { AssetRecord } from '@/common/assets/assetRecord'
import { useItemAction } from '@/common/item/useItemAction'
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

  const saving = useItemAction({
    ask({ counterUnit }: AssetRecord) {
      const value = counterUnit ? parseAmount(quantity.value) : undefined
      if (!counterUnit) error.value = t('This asset has no measurement unit.', 'asset')
      else if (value === undefined) error.value = notANumberText()
      return Promise.resolve(value)
    },
    send: (asset, value) =>
      measurementApi.saveMeasurement(asset, value, toDate(measurementTime.value) ?? new Date()),
    after({ ID }, verdict) {
      error.value = verdict.error ?? ''
      if (verdict.error) return
      if (verdict.warningMessage) carriedWarning.leave(ID, verdict.warningMessage)
      guard.unWatch()
    },
    leave: ({ ID }, verdict) => verdict.error || appHistory.leaveTo(`/assets/detail/${ID}`),
  })

  return { quantity, measurementTime, error, saving }
}
