import { RefusedError } from '@/core/http/answers'
import { t } from '@/i18n/lang'
import { formatDate } from '@/lib/dates/format'
import { isRecord } from '@/lib/wire'
import type { ExportSubject } from './exportRequest'

const XLSX = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'
/** Tells a spreadsheet program that the text is UTF-8. */
const BYTE_ORDER_MARK = '\uFEFF'

function stemOf({ type, toolInfo }: ExportSubject): string {
  if (toolInfo) return toolInfo.name.replace(/[/\\]/g, '_')
  if (type === 'TASK') return t('Tasks', 'tasks')
  return type === 'GUEST' ? t('GuestRequests', 'guestRequests') : t('Repairs', 'repairs')
}

/** The server answers with the text of a CSV file, or with a workbook in Base64. */
export function exportFile(subject: ExportSubject, answer: unknown): File {
  const name = `${stemOf(subject)}_${formatDate(new Date(), 'DD.MM.YYYY_HH-mm')}`
  if (isRecord(answer) && typeof answer.csv === 'string') {
    return new File([BYTE_ORDER_MARK, answer.csv], `${name}.csv`, { type: 'text/csv' })
  }
  if (typeof answer !== 'string' || !answer) throw new RefusedError(answer)
  const bytes = Uint8Array.from(atob(answer), (character) => character.charCodeAt(0))
  return new File([bytes], `${name}.xlsx`, { type: XLSX })
}
