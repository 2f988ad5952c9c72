import { t } from '@/i18n/lang'

/** What the server takes for a slot with nothing in it. */
export const EMPTY_SLOT = '...'

/** What can stand in a header or footer. */
export const slotChoices = (place: 'header' | 'footer') => [
  { value: EMPTY_SLOT, label: '...' },
  ...(place === 'header' ? [{ value: 'logo', label: t('Logo', 'pdf') }] : []),
  { value: 'title', label: t('Title', 'pdf') },
  { value: 'date', label: t('Date', 'pdf') },
  { value: 'page', label: t('Page number', 'pdf') },
  { value: 'url', label: t('Link', 'pdf') },
]
