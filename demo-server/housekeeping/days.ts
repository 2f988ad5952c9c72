import type { Fields } from '../fields'
import { badRequest } from '../refusals'

export const now = (): number => Math.floor(Date.now() / 1000)

/** Local midnight, in Unix seconds. */
export function dayFromToday(days: number): number {
  const date = new Date()
  date.setDate(date.getDate() + days)
  return date.setHours(0, 0, 0, 0) / 1000
}

/** Reads "DD.MM.YYYY". */
export function dayOfText(text: string): number {
  const [, day, month, year] = /^(\d\d)\.(\d\d)\.(\d{4})$/.exec(text) ?? badRequest(`${text} is not a day`)
  return new Date(Number(year), Number(month) - 1, Number(day)).getTime() / 1000
}

export function textOfDay(day: number): string {
  return new Date(day * 1000).toLocaleDateString('de-DE', {
    day: '2-digit',
    month: '2-digit',
    year: 'numeric',
  })
}

/** Whether a time falls between the two days that these fields of a request name. Either may be missing. */
export function isInDays(time: number, body: Fields, first: string, last: string): boolean {
  const dayOf = (name: string) => (body.has(name) ? dayOfText(body.text(name)) : undefined)
  return time >= (dayOf(first) ?? -Infinity) && time < (dayOf(last) ?? Infinity) + 86_400
}
