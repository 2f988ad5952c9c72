import { badRequest } from './refusals'

// The API gives every time in Unix seconds.
export const HOUR = 3600
export const DAY = 24 * HOUR

export const now = (): number => Math.floor(Date.now() / 1000)

/** Local midnight. */
export function dayFromToday(days: number): number {
  const date = new Date()
  date.setDate(date.getDate() + days)
  return date.setHours(0, 0, 0, 0) / 1000
}

/** The start of the day that a "DD.MM.YYYY" names, or of one after it. */
export function dayOfText(text: string, daysLater = 0): number {
  const [, day, month, year] = /^(\d\d)\.(\d\d)\.(\d{4})$/.exec(text) ?? badRequest(`${text} is not a day`)
  return new Date(Number(year), Number(month) - 1, Number(day) + daysLater).getTime() / 1000
}
