import { computed, watch } from 'vue'
import { t } from '@/i18n/lang'
import { getToday, soonAfter } from '@/lib/dates/calendar'
import { type TimeValue, toDate } from '@/lib/dates/stamps'
import { datePicker } from '@/platform/datePicker'
import type { CalendarMode } from '@/ui/calendar/calendarPage'
import { datepickerButtons, datepickerModal } from '@/ui/calendar/datepickerModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { combine, readValue, thisMinute, writeValue } from './dateValue'

export interface DateTimePickerProps {
  modelValue: TimeValue
  /** Both by default. */
  type?: 'date' | 'time' | 'datetime'
  /** The value is a calendar day: 00:00 UTC of that day. */
  inunixtime?: boolean
  /** For a value that depends on a time zone: null, while that is not known yet, holds the field back. */
  timezone?: string | null
  minDate?: TimeValue
  /** Today's date brings a time that lies ahead, unless the member has chosen one here. */
  liesAhead?: boolean
  /** The calendar's first view. */
  datepickerMode?: CalendarMode
  /** Names the whole value; the other two name its parts. */
  customLabel?: string
  customLabelDate?: string
  customLabelTime?: string
  placeholder?: string
  /** Offers "Today" below the field. */
  showButtonBar?: boolean
  hideToday?: boolean
  hideClear?: boolean
  hint?: string
  error?: string
  required?: boolean
  disabled?: boolean
}

export function useDateTimePicker(props: DateTimePickerProps, write: (stamp: number | null) => void) {
  const isWaiting = computed(() => props.timezone === null)
  const date = computed(() =>
    isWaiting.value ? null : readValue(props.modelValue, props.inunixtime === true),
  )
  const headline = computed(() => props.customLabel ?? props.customLabelDate)

  const toStamp = (value: Date) => writeValue(value, props.inunixtime === true)
  /** Whoever sets what is there already has chosen it all the same. */
  const setDate = (value: Date | null) => write(value && toStamp(value))

  // Whatever form the value came in, the form is left with whole seconds.
  watch(date, (value) => value && toStamp(value) !== props.modelValue && setDate(value), { immediate: true })

  const current = () => date.value ?? thisMinute()

  let isTimeChosen = false
  function setTime(time: Date | null): void {
    isTimeChosen = true
    setDate(time)
  }

  /** In the evening, the rest of the day is all there is. */
  function laterToday(): Date {
    const now = new Date()
    return new Date(Math.min(soonAfter(now).getTime(), new Date(now).setHours(23, 59, 0, 0)))
  }

  function setDay(day: Date | null): void {
    const date = day && combine(day, current())
    const isProposed = props.liesAhead && props.type !== 'date' && !isTimeChosen
    const hasPassed = date && date <= new Date() && date >= getToday()
    setDate(isProposed && hasPassed ? laterToday() : date)
  }

  /** Where a date picker opens: never on a day that cannot be picked. */
  function calendarRange(): { date: Date; min?: Date } {
    const min = toDate(props.minDate) ?? undefined
    return { date: min && min > current() ? min : current(), min }
  }

  function askPhone(mode: 'date' | 'time'): Promise<Date | null> {
    return datePicker.pick({
      mode,
      ...(mode === 'date' ? calendarRange() : { date: current() }),
      doneLabel: t('Done', 'mobileApp'),
      cancelLabel: t('Cancel', 'mobileApp'),
    })
  }

  async function openDatePickerModal(): Promise<void> {
    const answer = await unlessDismissed(
      datepickerModal.open({
        ...calendarRange(),
        headline: headline.value,
        datepickerMode: props.datepickerMode,
        buttons: datepickerButtons().filter(({ id }) => id !== 'clear' || !props.hideClear),
      }),
    )
    if (answer) setDay(answer.date)
  }

  async function pickDate(): Promise<void> {
    if (!datePicker.isAvailable) return openDatePickerModal()
    const day = await askPhone('date')
    if (day) setDay(day)
  }

  async function pickTime(): Promise<void> {
    const time = await askPhone('time')
    if (time) setTime(time)
  }

  return { date, headline, isWaiting, setDate, setDay, setTime, pickDate, pickTime }
}
