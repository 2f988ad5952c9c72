import { computed, onScopeDispose, ref } from 'vue'
import { getDateText, getDateTimeText } from '@/core/dates/dateTexts'
import { user } from '@/core/session/user'
import { getDateFromFormat } from '@/lib/dates/parse'
import { toDate, type TimeValue } from '@/lib/dates/stamps'

export interface TimeLabelProps {
  time: TimeValue
  /** The pattern of a `time` that is a written date. */
  inputFormat?: string
  /** Unless this is given, the member's profile decides between "relative" and "dateTime". */
  show?: 'relative' | 'dateTime' | 'date'
  /** Stands before the exact time in the tooltip. */
  prefix?: string
}

// One timer serves every label of a long list.
const minutes = ref(0)
let labels = 0
let timer: ReturnType<typeof setInterval> | undefined

function keepTicking(): void {
  if (labels++ === 0) timer = setInterval(() => minutes.value++, 60_000)
  onScopeDispose(() => {
    if (--labels === 0) clearInterval(timer)
  })
}

function dateOf({ time, inputFormat }: TimeLabelProps): Date | null {
  return toDate(inputFormat && typeof time === 'string' ? getDateFromFormat(time, inputFormat) / 1000 : time)
}

/** The texts of a time label, renewed every minute; null without a time. */
export function useTimeLabel(props: TimeLabelProps, relative: (date: Date) => string) {
  keepTicking()

  function textsOf(date: Date): { text: string; tooltip?: string } {
    const show = props.show ?? (user.get().forceDateForTimeago ? 'dateTime' : 'relative')
    if (show === 'date') return { text: getDateText(date) }
    const exact = getDateTimeText(date)
    if (show === 'dateTime') return { text: exact }
    const text = relative(date)
    return { text, tooltip: text === exact ? undefined : (props.prefix ?? '') + exact }
  }

  return computed(() => {
    const date = dateOf(props)
    // Reading `minutes` is what renews the texts.
    return date && { ...textsOf(date), datetime: date.toISOString(), age: minutes.value }
  })
}
