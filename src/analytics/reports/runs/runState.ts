import { t } from '@/i18n/lang'
import type { Tone } from '@/ui/theme/tone'
import type { ReportRun } from '../run'

/** How a run stands, unless its file is there and says so itself. */
export function runState({
  path,
  status,
}: Pick<ReportRun, 'path' | 'status'>): { label: string; tone: Tone } | undefined {
  if (/fail|error/i.test(status)) return { label: t('Failed', 'report'), tone: 'danger' }
  if (path) return undefined
  return status === 'completed'
    ? { label: t('Sent', 'report'), tone: 'success' }
    : { label: t('Pending', 'report'), tone: 'neutral' }
}
