import { computed } from 'vue'
import { getDateText, getDateTimeText } from '@/core/dates/dateTexts'
import { user } from '@/core/session/user'
import { currentMinute } from '@/lib/dates/currentTime'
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
  function textsIn(_minute: Date): TimeTexts | null {
    const date = dateOf(props)
    return date && { ...textsOf(date), datetime: date.toISOString() }
  }

  return computed<TimeTexts | null>((before) => {
    const texts = textsIn(currentMinute())
    // Most say the same as a minute ago, and are then not drawn again.
    return texts && before && isSame(texts, before) ? before : texts
  })
}
