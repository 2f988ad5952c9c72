import { mark, tKey } from '@/i18n/lang'

const KNOWN: Record<string, string> = {
  timeDuration: mark('Time duration', 'report'),
  custom: mark('Custom timespan', 'report'),
}

/** The server names filters and operators by keys such as "createTime". */
export function filterName(key: string): string {
  const words = key.replace(/[_-]+/g, ' ').replace(/([a-z\d])([A-Z])/g, (_, end, start) => `${end} ${start}`)
  return tKey(KNOWN[key] ?? words.charAt(0).toUpperCase() + words.slice(1).toLowerCase(), 'report')
}
