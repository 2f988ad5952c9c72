/*
 * Holds the form for a new reading of an asset and sends it. The check of the input fixes asset,
 * value and time in `reading`, and the later steps of the submission work with that instead of the
 * fields, so the check has to come first. If an earlier attempt turns out to have arrived, the
 * reading of that minute is corrected rather than saved twice. A warning from the server is left
 * in `carriedWarning`, since the form itself gives way to the asset's detail.
 */
import { reactive, ref, toRefs, watch } from 'vue'
import type { AssetRecord } from '@/common/assets/assetRecord'
import type { NewEntry } from '@/common/sending/newEntry'
import { createFormInput } from '@/common/form/formInput'
import { useFormSubmit } from '@/common/form/useFormSubmit'
import { useKeptInput } from '@/common/form/useKeptInput'
import { useFailureDialog } from '@/core/errors/useAction'
import { appHistory } from '@/core/navigation/appHistory'
import { t } from '@/i18n/lang'
import { toStamp } from '@/lib/dates/stamps'
import { useLossPreventer } from '@/shell/form/lossPreventer'
import { noNumber } from '@/ui/fields/numberProblem'
import { readingText } from '../assetFacts'
import { carriedWarning } from './carriedWarning'
import { isStoredAs, measurementApi, refusalOf, type MeasurementVerdict } from './measurementApi'

interface Reading {
  asset: AssetRecord
  value: number
  time: number
}

/**
 * Times are in seconds, and readings are told apart by the minute: 119 belongs to minute 1, 120 to
 * minute 2.
 */
const minuteOf = (time: number) => Math.floor(time / 60)

/** There is only one of a time. */
const newestReadings: NewEntry<MeasurementVerdict, Reading> = {
  newestID: 0,
  // The request covers the whole day of the reading, so the answer still has to be narrowed down
  // to its minute.
  async read({ asset, time }) {
    const stored = await measurementApi.getMeasurements(asset.ID, { periodStart: time, periodEnd: time })
    return stored
      .filter(({ measurementTime }) => minuteOf(measurementTime) === minuteOf(time))
      .map((one) => ({
        ID: one.ID,
        // The two values are not compared directly: with a `counterFactor` of 10, an entered 12 is
        // the same as a stored 120.
        isSame: (said) => isStoredAs(asset, said.value, one.value),
        title: readingText(asset, one.value),
        date: one.measurementTime,
        saved: {},
      }))
  },
}

interface Entered {
  quantity: number | null
  measurementTime: number | null
  /** The member has not said when. */
  isNow: boolean
}

export function useAddMeasurement(asset: () => AssetRecord | undefined) {
  // `byClock` gives a fresh time only while the quantity is empty and no time was picked.
  // Otherwise it gives false, and the time stands.
  const create = () => {
    const now = () => ({ measurementTime: toStamp(new Date()) })
    const form = reactive<Entered>({ quantity: null, ...now(), isNow: true })
    // Whoever enters a value has read it off by then.
    const byClock = () => form.isNow && form.quantity === null && now()
    return { form, input: createFormInput(() => form, { byClock }) }
  }
  const { form } = useKeptInput(create, { title: () => asset()?.name })
  const { quantity, measurementTime } = toRefs(form)
  /** What is wrong with the reading, in our words or the server's. */
  const error = ref('')
  watch([quantity, measurementTime], () => (error.value = ''))
  useLossPreventer({ isDirty: () => quantity.value !== null })

  // Written by `isValid` alone. A failed check leaves the former reading in place.
  let reading: Reading | undefined
  const tellFailure = useFailureDialog()
  const { submit, isSaving } = useFormSubmit({
    isValid() {
      const measured = asset()
      // A missing unit counts like a missing value, so one comparison with null refuses both. A
      // reading of 0 is valid.
      const value = measured?.counterUnit ? quantity.value : null
      if (!measured?.counterUnit) error.value = t('This asset has no measurement unit.', 'asset')
      else if (value === null) error.value = noNumber(12.5)
      else reading = { asset: measured, value, time: measurementTime.value ?? toStamp(new Date()) }
      return value !== null
    },
    // `reading` adds the `value` by which `isSame` compares; the form itself only has a
    // `quantity`.
    said: () => ({ ...form, ...reading }),
    newest: () => newestReadings,
    excerpt: () => (reading ? readingText(reading.asset, reading.value) : ''),
    // An arrived reading of 10:05:50 is corrected by one of 10:05:10, but one of 10:06 is saved as
    // new.
    send(arrived) {
      if (!reading) throw new Error('There is no reading')
      const { asset, value, time } = reading
      // The time of a reading is for good, so with another one it is another reading.
      return arrived && minuteOf(arrived.date ?? 0) === minuteOf(time)
        ? measurementApi.modifyMeasurement(asset, arrived.ID, value)
        : measurementApi.saveMeasurement(asset, value, new Date(time * 1000))
    },
    // A refusal with a reason is shown in the form. Any other failure goes to the dialog.
    onFailure(failure) {
      error.value = refusalOf(failure) ?? ''
      if (!error.value) tellFailure(failure)
    },
    reasonOf: refusalOf,
    onSaved({ warningMessage }) {
      if (warningMessage && reading) carriedWarning.leave(reading.asset.ID, warningMessage)
    },
    leave: () => appHistory.leaveTo(`/assets/detail/${reading?.asset.ID}`),
  })

  // Picking a time ends the following of the clock, even if it is cleared. A cleared time becomes
  // the current one when the form is checked.
  function setTime(time: number | null): void {
    Object.assign(form, { measurementTime: time, isNow: false })
  }

  return { quantity, measurementTime, setTime, error, submit, isSaving }
}
