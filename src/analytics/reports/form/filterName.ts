import { mark, tKey } from '@/i18n/lang'
import { keyInWords } from '@/lib/text'

const KNOWN: Record<string, string> = {
  timeDuration: mark('Time duration', 'report'),
  custom: mark('Custom timespan', 'report'),
}

/** The server names filters and operators by keys such as "createTime". */
export function filterName(key: string): string {
  return tKey(KNOWN[key] ?? keyInWords(key), 'report')
}
