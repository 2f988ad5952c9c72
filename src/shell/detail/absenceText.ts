/*
 * Words the reason why an entry cannot be shown; anything but "forbidden" reads as not found.
 */
import type { Absence } from '@/core/http/meansNotFound'
import { t } from '@/i18n/lang'

export const absenceText = (absence: Absence): string =>
  absence === 'forbidden'
    ? t('You are not allowed to see this entry.', 'tasks')
    : t('This entry was not found. Maybe it has been moved or deleted.', 'tasks')
