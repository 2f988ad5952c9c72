import { getDateTimeText } from '@/core/dates/dateTexts'
import { t, tn } from '@/i18n/lang'
import { toDate, type TimeValue } from '@/lib/dates/stamps'
import { DAY, HOUR } from '@/lib/dates/units'
import { secondsSince, TOLERANCE } from './relativeTime'

export type DurationUnit = 'day' | 'hour' | 'minute' | 'second'

export interface DurationFormat {
  /** The translated word in front, in place of "in". */
  prefix?: string
  /** The smallest unit to name. It is rounded up; finer ones appear only when nothing else would. */
  unit?: DurationUnit
  /** The smallest unit is rounded up to a multiple of this. Days never are. */
  step?: number
  separator?: string
}

const UNITS: { name: DurationUnit; size: number; text: (count: number) => string }[] = [
  { name: 'day', size: DAY, text: (n) => tn('1 day', '%number days', n, 'mobileApp', { '%number': n }) },
  { name: 'hour', size: HOUR, text: (n) => tn('1 hour', '%number hours', n, 'mobileApp', { '%number': n }) },
  {
    name: 'minute',
    size: 60,
    text: (n) => tn('1 minute', '%number minutes', n, 'mobileApp', { '%number': n }),
  },
  {
    name: 'second',
    size: 1,
    text: (n) => tn('1 seconds', '%number seconds', n, 'mobileApp', { '%number': n }),
  },
]

/** A span of seconds in words: "in 1 day 3 hours". */
export function timeDiff(seconds: number, format: DurationFormat = {}): string {
  if (!Math.trunc(seconds)) return ''
  if (seconds < 0) return t('just now', 'mobileApp')

  const { prefix, unit = 'second', step = 1, separator = ' ' } = format
  const smallest = UNITS.findIndex(({ name }) => name === unit)
  const parts: string[] = []
  let rest = seconds
  for (const [index, { name, size, text }] of UNITS.entries()) {
    if (index > smallest && parts.length) break
    const roundsUp = name === unit || name === 'second'
    const multiple = name === 'day' ? 1 : step
    if (rest >= size || (name === 'second' && rest > 0)) {
      parts.push(text(roundsUp ? Math.ceil(rest / size / multiple) * multiple : Math.floor(rest / size)))
    }
    rest %= size
  }
  const time = parts.join(separator)
  return prefix === undefined
    ? t('in %time', 'mobileApp', { '%time': time })
    : `${prefix} ${time}`.trimStart()
}

/** The time left, or the date once it has passed. */
export function timeToGo(time: TimeValue, format?: DurationFormat): string {
  const date = toDate(time)
  if (!date) return ''
  const left = -secondsSince(date)
  if (left < -TOLERANCE) return getDateTimeText(date)
  return left < 1 ? t('just now', 'mobileApp') : timeDiff(left, format)
}

/** Minutes in short form: "2 h, 5 min". A value that is no number comes back as it is. */
export function minutesToString(value: number | string): string {
  const total = parseInt(String(value), 10)
  if (Number.isNaN(total)) return String(value)
  if (total <= 60) return t('%countMinutes min', 'mobileApp', { '%countMinutes': total })

  const hours = Math.floor(total / 60)
  if (total <= 1440) {
    return t('%countHours h, %countMinutes min', 'mobileApp', {
      '%countHours': hours,
      '%countMinutes': total % 60,
    })
  }
  return t('%countDays d, %countHours h, %countMinutes min', 'mobileApp', {
    '%countDays': Math.floor(hours / 24),
    '%countHours': hours % 24,
    '%countMinutes': total % 60,
  })
}
