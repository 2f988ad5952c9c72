/*
 * Reads dates from text by a pattern. The pattern is cut into runs, each run picks a reader, and
 * the readers take characters off the front of the text in turn while filling one shared record of
 * fields. That record starts from the present moment, so a reader only overwrites what the text
 * names. A result of 0 means that the text does not fit, and the guessing, checking and comparing
 * functions all rely on that.
 */
import { daysInMonth } from './calendar'
import { DAY_NAMES, MONTH_NAMES, runsOf } from './format'

type NumberField = 'year' | 'month' | 'day' | 'hour' | 'minute' | 'second'
type Fields = Record<NumberField, number> & { half?: 'am' | 'pm' }

/** Reads one token from the start of `text` into `fields`. Gives the number of characters used, or null. */
type Reader = (text: string, fields: Fields) => number | null

/**
 * The range is checked before `shift` is added: `24` by `k` passes as 1 to 24 and is stored as 23.
 * Up to two digits are taken, however long the run is.
 */
function numberIn(field: NumberField, min: number, max: number, shift = 0): Reader {
  return (text, fields) => {
    const digits = /^\d{1,2}/.exec(text)?.[0]
    if (!digits || Number(digits) < min || Number(digits) > max) return null
    fields[field] = Number(digits) + shift
    return digits.length
  }
}

function year(shape: RegExp): Reader {
  return (text, fields) => {
    const digits = shape.exec(text)?.[0]
    if (!digits) return null
    const value = Number(digits)
    // Only two digits get a century: 70 becomes 2070, 71 becomes 1971.
    fields.year = digits.length === 2 ? value + (value > 70 ? 1900 : 2000) : value
    return digits.length
  }
}

/**
 * The lists hold full names before short ones, so `March` is used up whole and not as `Mar` with
 * `ch` left over.
 */
const nameAtStart = (names: readonly string[], text: string) =>
  names.find((name) => text.toLowerCase().startsWith(name.toLowerCase()))

function monthName(names: readonly string[]): Reader {
  return (text, fields) => {
    const name = nameAtStart(names, text)
    if (!name) return null
    // Short names follow twelve places after the full ones: `Mar` at 14 gives 2, plus 1 is month
    // 3.
    fields.month = (names.indexOf(name) % 12) + 1
    return name.length
  }
}

const halfOfDay: Reader = (text, fields) => {
  const half = text.slice(0, 2).toLowerCase()
  if (half !== 'am' && half !== 'pm') return null
  fields.half = half
  return half.length
}

/**
 * A weekday sets no field, and a missing one uses 0 characters instead of failing. A run found in
 * no row is literal text.
 */
const readers: [tokens: string[], read: Reader][] = [
  [['y', 'yyyy', 'YYYY'], year(/^\d{2,4}/)],
  [['yy'], year(/^\d{2}/)],
  [['MMM'], monthName(MONTH_NAMES)],
  [['NNN'], monthName(MONTH_NAMES.slice(12))],
  [['E', 'EE'], (text) => nameAtStart(DAY_NAMES, text)?.length ?? 0],
  [['M', 'MM'], numberIn('month', 1, 12)],
  [['d', 'dd', 'DD'], numberIn('day', 1, 31)],
  [['h', 'hh'], numberIn('hour', 1, 12)],
  [['H', 'HH'], numberIn('hour', 0, 23)],
  [['K', 'KK'], numberIn('hour', 0, 11)],
  [['k', 'kk'], numberIn('hour', 1, 24, -1)],
  [['m', 'mm'], numberIn('minute', 0, 59)],
  [['s', 'ss'], numberIn('second', 0, 59)],
  [['a'], halfOfDay],
]

function readerOf(run: string): Reader {
  const literal: Reader = (text) => (text.startsWith(run) ? run.length : null)
  return readers.find(([tokens]) => tokens.includes(run))?.[1] ?? literal
}

/**
 * The local time in milliseconds that `text` names, or 0 if it does not fit the pattern. What the pattern leaves
 * out is taken from the present moment, except for the day, which is 1.
 */
export function getDateFromFormat(text: string, pattern: string): number {
  const now = new Date()
  const fields: Fields = {
    year: now.getFullYear(),
    month: now.getMonth() + 1,
    day: 1,
    hour: now.getHours(),
    minute: now.getMinutes(),
    second: now.getSeconds(),
  }

  let rest = text
  for (const run of runsOf(pattern)) {
    // Blanks before a token are skipped, so ` 5. 3.2024` fits `d.M.YYYY`. Blanks in the pattern
    // itself must find theirs still in the text.
    if (!run.startsWith(' ')) rest = rest.replace(/^ +/, '')
    const used = readerOf(run)(rest, fields)
    if (used === null) return 0
    rest = rest.slice(used)
  }
  // The day can be checked only here, as month and year may follow it in the pattern. 29.02.2023
  // is refused at this point.
  if (rest || fields.day > daysInMonth(fields.year, fields.month)) return 0

  // The remainder comes first, so 12 am is hour 0 and 12 pm is hour 12.
  const hour = fields.half ? (fields.hour % 12) + (fields.half === 'pm' ? 12 : 0) : fields.hour
  return new Date(fields.year, fields.month - 1, fields.day, hour, fields.minute, fields.second).getTime()
}

const generalPatterns = ['y-M-d', 'MMM d, y', 'MMM d,y', 'y-MMM-d', 'd-MMM-y', 'MMM d']
const monthFirstPatterns = ['M/d/y', 'M-d-y', 'M.d.y', 'MMM-d', 'M/d', 'M-d']
const dayFirstPatterns = ['d/M/y', 'd-M-y', 'd.M.y', 'd-MMM', 'd/M', 'd-M']

/** Reads a date of unknown form. `dayFirst` settles texts such as "3/4/2024". */
export function parseDate(text: string, dayFirst = false): Date | null {
  // Both orders get tried, so the flag matters only where both fit: `25/4/2024` is 25 April either
  // way.
  const ambiguous = dayFirst ? [dayFirstPatterns, monthFirstPatterns] : [monthFirstPatterns, dayFirstPatterns]
  for (const pattern of [generalPatterns, ...ambiguous].flat()) {
    const time = getDateFromFormat(text, pattern)
    if (time) return new Date(time)
  }
  return null
}

export function isDate(text: string, pattern: string): boolean {
  return getDateFromFormat(text, pattern) !== 0
}

/** 1 if the first date is the later one, else 0; -1 if either text does not fit its pattern. */
export function compareDates(text1: string, pattern1: string, text2: string, pattern2: string): -1 | 0 | 1 {
  const first = getDateFromFormat(text1, pattern1)
  const second = getDateFromFormat(text2, pattern2)
  if (!first || !second) return -1
  return first > second ? 1 : 0
}
