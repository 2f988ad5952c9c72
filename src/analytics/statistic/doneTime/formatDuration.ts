import { t } from '@/i18n/lang'

/** Whole days where it comes out even, else hours. */
export function formatDuration(hours: number): string {
  const days = hours / 24
  if (hours % 24) return `${hours} ${hours === 1 ? t('hour', 'statistic') : t('hours', 'statistic')}`
  return `${days} ${days === 1 ? t('day', 'statistic') : t('days', 'statistic')}`
}
