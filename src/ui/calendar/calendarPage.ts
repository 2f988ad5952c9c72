import { lang } from '@/i18n/lang'
import { addMonths, daysInMonth } from '@/lib/dates/calendar'

export type CalendarMode = 'day' | 'month' | 'year'

interface CalendarCell {
  date: Date
  text: string
  /** The full name, for screen readers. */
  label: string
}

export interface CalendarPage {
  title: string
  cells: CalendarCell[]
  /** Empty places before the first cell; weeks begin on Monday. */
  offset: number
  /** The months from this page to the next. */
  step: number
}

const YEARS_PER_PAGE = 12

const times = <T>(count: number, make: (index: number) => T) =>
  Array.from({ length: count }, (_, index) => make(index))

export const plusMonths = (date: Date, count: number): Date => addMonths(new Date(date), count)

/** The days, months or years around `cursor`. Every cell keeps the cursor's time of day. */
export function calendarPage(mode: CalendarMode, cursor: Date): CalendarPage {
  const [year, month] = [cursor.getFullYear(), cursor.getMonth()]

  if (mode === 'day') {
    const title = `${lang.month(month)} ${year}`
    const cells = times(daysInMonth(year, month + 1), (index) => {
      const date = new Date(new Date(cursor).setDate(index + 1))
      return { date, text: String(index + 1), label: `${lang.day(date.getDay())}, ${index + 1} ${title}` }
    })
    return { title, cells, offset: (new Date(year, month, 1).getDay() + 6) % 7, step: 1 }
  }

  if (mode === 'month') {
    const cells = lang.monthListShort().map((text, index) => ({
      date: plusMonths(cursor, index - month),
      text,
      label: `${lang.month(index)} ${year}`,
    }))
    return { title: String(year), cells, offset: 0, step: 12 }
  }

  const first = year - (year % YEARS_PER_PAGE)
  const cells = times(YEARS_PER_PAGE, (index) => {
    const text = String(first + index)
    return { date: plusMonths(cursor, (first + index - year) * 12), text, label: text }
  })
  return { title: `${first} – ${first + YEARS_PER_PAGE - 1}`, cells, offset: 0, step: YEARS_PER_PAGE * 12 }
}

/** A number that orders dates and is equal for those in one cell of that mode. */
export function cellOf(date: Date, mode: CalendarMode): number {
  const year = date.getFullYear()
  if (mode === 'year') return year
  const month = year * 12 + date.getMonth()
  return mode === 'month' ? month : month * 31 + date.getDate()
}
