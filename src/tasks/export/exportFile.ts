/*
 * Names an export after its subject and the current local time, then leaves the format to
 * `spreadsheetFile`.
 */
import { spreadsheetFile } from '@/core/files/spreadsheetFile'
import { t } from '@/i18n/lang'
import { formatDate } from '@/lib/dates/format'
import type { ExportSubject } from './exportRequest'

function stemOf({ type, toolInfo }: ExportSubject): string {
  // A slash would read as a folder in a file name: "In/Out" becomes "In_Out".
  if (toolInfo) return toolInfo.name.replace(/[/\\]/g, '_')
  if (type === 'TASK') return t('Tasks', 'tasks')
  return type === 'GUEST' ? t('GuestRequests', 'guestRequests') : t('Repairs', 'repairs')
}

export function exportFile(subject: ExportSubject, answer: unknown): File {
  const name = `${stemOf(subject)}_${formatDate(new Date(), 'DD.MM.YYYY_HH-mm')}`
  return spreadsheetFile(name, answer)
}
