import { appLock } from '@/lib/appLock'
import { absent, failureCode, hasPlugin } from './bridge'
import { opensOnce } from './opensOnce'

interface DatePickerOptions {
  mode: 'date' | 'time'
  date: Date
  min?: Date
  max?: Date
  doneLabel?: string
  cancelLabel?: string
}

interface DatePickerPort {
  /** Where it is not, callers show the in-app date dialog. */
  isAvailable: boolean
  /** `date` with the picked day, or with the picked hours and minutes; null when the member cancelled. */
  pick(options: DatePickerOptions): Promise<Date | null>
}

/** Local time without a zone, which is also how `Date` reads such a text back. */
const format = "yyyy-MM-dd'T'HH:mm:ss"

function toLocalText(date: Date): string {
  return new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 19)
}

function merge(mode: DatePickerOptions['mode'], base: Date, picked: Date): Date {
  const result = new Date(base)
  if (mode === 'date') result.setFullYear(picked.getFullYear(), picked.getMonth(), picked.getDate())
  else result.setHours(picked.getHours(), picked.getMinutes())
  return result
}

async function present({
  mode,
  date,
  min,
  max,
  doneLabel,
  cancelLabel,
}: DatePickerOptions): Promise<Date | null> {
  const { DatetimePicker } = await import('@capawesome-team/capacitor-datetime-picker')
  try {
    const { value } = await DatetimePicker.present({
      mode,
      format,
      value: toLocalText(date),
      min: min && toLocalText(min),
      max: max && toLocalText(max),
      doneButtonText: doneLabel,
      cancelButtonText: cancelLabel,
    })
    return merge(mode, date, new Date(value))
  } catch (error) {
    if (failureCode(error) === 'canceled' || failureCode(error) === 'dismissed') return null
    throw error
  }
}

const phone: DatePickerPort = { isAvailable: true, pick: opensOnce(present, null) }

const browser: DatePickerPort = { isAvailable: false, pick: () => absent('date picker') }

const adapter = hasPlugin('DatetimePicker') ? phone : browser

export const datePicker: DatePickerPort = {
  isAvailable: adapter.isAvailable,
  pick: (options) => appLock.ask(() => adapter.pick(options), null),
}
