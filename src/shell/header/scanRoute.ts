import { path } from '@/lib/path'
import { urlToAppLocation } from '../items/urlToAppLocation'

export const searchRoute = (text: string) => path`/search?q=${text}`

/** Where a scanned code leads: to a smart tag, to an item of the service, or else to a search for its text. */
export function scanRoute(text: string, smartTagHost: string): string {
  if (text === 'mobileTagMultiCreate') return '/mobileTagMultiCreate'
  const prefix = `${smartTagHost}/`
  if (text.includes(prefix)) {
    const code = text.replace(`https://${prefix}`, '').replace(`http://${prefix}`, '').replace(prefix, '')
    return path`/mobileTag/vessup/code/${code}`
  }
  return (/^https?:/.test(text) && urlToAppLocation(text)) || searchRoute(text)
}
