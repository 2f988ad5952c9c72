import { dayOfText } from '../clock'
import type { Fields } from '../fields'

export function textOfDay(day: number): string {
  return new Date(day * 1000).toLocaleDateString('de-DE', {
    day: '2-digit',
    month: '2-digit',
    year: 'numeric',
  })
}

/** Whether a time falls between the two days that these fields of a request name. Either may be missing. */
export function isInDays(time: number, body: Fields, first: string, last: string): boolean {
  return (
    (!body.has(first) || time >= dayOfText(body.text(first))) &&
    (!body.has(last) || time < dayOfText(body.text(last), 1))
  )
}
