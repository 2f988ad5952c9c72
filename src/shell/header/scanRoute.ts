import { smartTagCodeOf, tagRoute } from '@/core/nfc/tagCode'
import { path } from '@/lib/path'
import { urlToAppLocation } from '../items/urlToAppLocation'

export const SEARCH_PATH = '/search'

export const searchRoute = (text: string) => SEARCH_PATH + path`?q=${text}`

/** Where a scanned code leads: to a smart tag, to an item of the service, or else to a search for its text. */
export function scanRoute(text: string): string {
  if (text === 'mobileTagMultiCreate') return '/mobileTagMultiCreate'
  const tagCode = smartTagCodeOf(text)
  if (tagCode !== null) return tagRoute('vessup', tagCode)
  return (/^https?:/.test(text) && urlToAppLocation(text)) || searchRoute(text)
}
