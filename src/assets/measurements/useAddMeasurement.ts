import { ref, watch } from 'vue'
import type { AssetRecord } from '@/common/assets/assetRecord'
import { createOnce } from '@/common/form/sendOnce'
import { useItemAction } from '@/common/item/useItemAction'
import { appHistory } from '@/core/navigation/appHistory'
import { t } from '@/i18n/lang'
import { toStamp } from '@/lib/dates/stamps'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { notANumberText, parseAmount } from '../assetFacts'
import { carriedWarning } from './carriedWarning'
import { measurementApi, type MeasurementRecord, type MeasurementVerdict } from './measurementApi'

type SavedMeasurement = MeasurementVerdict & Partial<MeasurementRecord>

export function useAddMeasurement() {
  const quantity = ref('')
  const measurementTime = ref<number | null>(toStamp(new Date()))
  /** What is wrong with the reading, in our words or the server's. */
  const error = ref('')
  watch([quantity, measurementTime], () => (error.value = ''))
  const guard = useLossPreventer({ isDirty: () => quantity.value !== '' })

  let reading: { asset: AssetRecord; value: number; time: number } | undefined
  const sendOnce = createOnce({
    kind: () => 'measurement',
    contents: () => ({ ...reading }),
    async find(isArrival, { asset, value, time = 0 }): Promise<SavedMeasurement | undefined> {
      const sameDay = { periodStart: time, periodEnd: time }
      const stored = asset ? await measurementApi.getMeasurements(asset.ID, sameDay) : []
      return stored.find(
        (one) => isArrival({ ID: one.ID }) && one.value === value && one.measurementTime === time,
      )
    },
    save(arrived): Promise<SavedMeasurement> {
      if (!reading) throw new Error('There is no reading')
      const { asset, value, time } = reading
      // The time of a reading is for good, so with another one it is another reading.
      return arrived?.ID && arrived.measurementTime === time
        ? measurementApi.modifyMeasurement(asset, arrived.ID, value)
        : measurementApi.saveMeasurement(asset, value, new Date(time * 1000))
    },
  })

  const saving = useItemAction({
    isForm: true,
    ask({ counterUnit }: AssetRecord) {
      const value = counterUnit ? parseAmount(quantity.value) : undefined
      if (!counterUnit) error.value = t('This asset has no measurement unit.', 'asset')
      else if (value === undefined) error.value = notANumberText()
      return Promise.resolve(value)
    },
    send(asset, value) {
      reading = { asset, value, time: measurementTime.value ?? toStamp(new Date()) }
      return sendOnce()
    },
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
