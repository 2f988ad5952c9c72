import { t } from '@/i18n/lang'

/** What a slot with nothing in it shows, and in a list also sends. */
const EMPTY_SLOT = '...'

type Place = 'header' | 'footer'
type Slots = Record<string, string>

/** What can stand in a header or footer. */
export const slotChoices = (place: Place) => [
  { value: EMPTY_SLOT, label: '...' },
  ...(place === 'header' ? [{ value: 'logo', label: t('Logo', 'pdf') }] : []),
  { value: 'title', label: t('Title', 'pdf') },
  { value: 'date', label: t('Date', 'pdf') },
  { value: 'page', label: t('Page number', 'pdf') },
  { value: 'url', label: t('Link', 'pdf') },
]

/** The choice that stands in each slot. A content that is none of them cannot be shown. */
export function shownSlots(place: Place, stored: Slots = {}): Slots {
  const known = slotChoices(place).map(({ value }) => value)
  const shown: Slots = {}
  for (const [name, content] of Object.entries(stored))
    shown[name] = known.includes(content) ? content : EMPTY_SLOT
  return shown
}

/** The slots as the server stores them: those that the member has left alone keep what they hold. */
export function chosenSlots(place: Place, stored: Slots, shown: Slots): Slots {
  const before = shownSlots(place, stored)
  const chosen = { ...stored }
  for (const [name, value] of Object.entries(shown))
    if (value !== before[name]) chosen[name] = value === EMPTY_SLOT ? '' : value
  return chosen
}
