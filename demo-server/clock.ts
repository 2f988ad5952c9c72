import { badRequest } from './refusals'

// The API gives every time in Unix seconds.
export const HOUR = 3600
export const DAY = 24 * HOUR

export const now = (): number => Math.floor(Date.now() / 1000)

/** The local midnight that begins a time's day, or one after it. When the clocks change, a day has 23 or 25 hours. */
export function dayOfTime(time: number, daysLater = 0): number {
  const date = new Date(time * 1000)
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + daysLater).getTime() / 1000
}

export const dayFromToday = (days: number): number => dayOfTime(now(), days)

/** The start of the day that a "DD.MM.YYYY" names, or of one after it. */
export function dayOfText(text: string, daysLater = 0): number {
  const [, day, month, year] = /^(\d\d)\.(\d\d)\.(\d{4})$/.exec(text) ?? badRequest(`${text} is not a day`)
  return new Date(Number(year), Number(month) - 1, Number(day) + daysLater).getTime() / 1000
}

/** The moment that a "DD.MM.YYYY HH:mm" names. */
export function timeOfText(text: string): number {
  const [, day = '', hours, minutes] =
    /^(\S+) (\d\d):(\d\d)$/.exec(text) ?? badRequest(`${text} is not a time`)
  return new Date(dayOfText(day) * 1000).setHours(Number(hours), Number(minutes)) / 1000
}
