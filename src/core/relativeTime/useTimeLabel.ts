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

/** Nobody reads the labels of a hidden page. They are renewed when it comes back. */
const renew = () => {
  if (!document.hidden) minutes.value++
}

function keepTicking(): void {
  if (labels++ === 0) {
    timer = setInterval(renew, 60_000)
    document.addEventListener('visibilitychange', renew)
  }
  onScopeDispose(() => {
    if (--labels > 0) return
    clearInterval(timer)
    document.removeEventListener('visibilitychange', renew)
  })
}

interface TimeTexts {
  text: string
  tooltip?: string
  datetime: string
}

const isSame = (a: TimeTexts, b: TimeTexts) =>
  a.text === b.text && a.tooltip === b.tooltip && a.datetime === b.datetime

function dateOf({ time, inputFormat }: TimeLabelProps): Date | null {
  return toDate(inputFormat && typeof time === 'string' ? getDateFromFormat(time, inputFormat) / 1000 : time)
}

/** The texts of a time label, renewed every minute; null without a time. */
export function useTimeLabel(props: TimeLabelProps, relative: (date: Date) => string) {
  keepTicking()

  /** Stays while the relative one is renewed. */
  const exactText = computed(() => {
    const date = dateOf(props)
    return date ? getDateTimeText(date) : ''
  })

  function textsOf(date: Date): Omit<TimeTexts, 'datetime'> {
    const show = props.show ?? (user.get().forceDateForTimeago ? 'dateTime' : 'relative')
    if (show === 'date') return { text: getDateText(date) }
    const exact = exactText.value
    if (show === 'dateTime') return { text: exact }
    const text = relative(date)
    return { text, tooltip: text === exact ? undefined : (props.prefix ?? '') + exact }
  }

  /** Reading the minute is what renews the texts. */
  function textsIn(_minute: number): TimeTexts | null {
    const date = dateOf(props)
    return date && { ...textsOf(date), datetime: date.toISOString() }
  }

  return computed<TimeTexts | null>((before) => {
    const texts = textsIn(minutes.value)
    // Most say the same as a minute ago, and are then not drawn again.
    return texts && before && isSame(texts, before) ? before : texts
  })
}
