const months = 'January February March April May June July August September October November December'.split(
  ' ',
)
const days = 'Sunday Monday Tuesday Wednesday Thursday Friday Saturday'.split(' ')
const shorten = (name: string) => name.slice(0, 3)

/** The twelve English names, then their short forms. Translated names come from `lang`. */
export const MONTH_NAMES: readonly string[] = [...months, ...months.map(shorten)]

/** The seven English names from Sunday on, then their short forms. */
export const DAY_NAMES: readonly string[] = [...days, ...days.map(shorten)]

/** With a leading zero for 0 to 9. */
export function LZ(value: number): string {
  return value >= 0 && value <= 9 ? `0${value}` : String(value)
}

/** A pattern is made of runs of one character; some runs are tokens, the rest is literal. */
export function runsOf(pattern: string): string[] {
  return pattern.match(/(.)\1*/gs) ?? []
}

function tokenValue(date: Date, run: string): string | undefined {
  const hour = date.getHours()
  const number = (value: number) => (run.length === 1 ? String(value) : LZ(value))

  switch (run) {
    case 'y':
    case 'yyyy':
    case 'YYYY':
      return String(date.getFullYear())
    case 'yy':
      return String(date.getFullYear()).slice(2, 4)
    case 'M':
    case 'MM':
      return number(date.getMonth() + 1)
    case 'MMM':
      return MONTH_NAMES[date.getMonth()]
    case 'NNN':
      return MONTH_NAMES[date.getMonth() + 12]
    case 'd':
    case 'D':
    case 'dd':
    case 'DD':
      return number(date.getDate())
    case 'E':
      return DAY_NAMES[date.getDay() + 7]
    case 'EE':
      return DAY_NAMES[date.getDay()]
    case 'H':
    case 'HH':
      return number(hour)
    case 'h':
    case 'hh':
      return number(hour % 12 || 12)
    case 'K':
    case 'KK':
      return number(hour % 12)
    case 'k':
    case 'kk':
      return number(hour + 1)
    case 'a':
      return hour > 11 ? 'PM' : 'AM'
    case 'm':
    case 'mm':
      return number(date.getMinutes())
    case 's':
    case 'ss':
      return number(date.getSeconds())
    default:
      return undefined
  }
}

/** Writes a date in local time by a pattern such as "DD.MM.YYYY HH:mm". */
export function formatDate(date: Date, pattern: string): string {
  return runsOf(pattern)
    .map((run) => tokenValue(date, run) ?? run)
    .join('')
}
