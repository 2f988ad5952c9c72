import { t } from '@/i18n/lang'

/** "a", "a and b", "a, b and c". The list ends at its first empty entry. */
export function getListAsText(entries: readonly unknown[]): string {
  const end = entries.findIndex((entry) => !entry)
  const texts = entries.slice(0, end < 0 ? undefined : end).filter((entry) => typeof entry === 'string')
  const last = texts.pop() ?? ''
  return texts.length ? `${texts.join(', ')} ${t('and', 'admin')} ${last}` : last
}
