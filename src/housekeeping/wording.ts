/*
 * Builds housekeeping texts that depend on settings or data: screen titles, the word for credits,
 * times of arrival or departure and label tooltips. The functions are independent of each other
 * and look their texts up at the time of the call.
 */
import { qvFinishSetup, type SetupOwner } from '@/common/housekeeping/qvFinishSetup'
import type { LabelRecord, LabelRole } from '@/common/housekeeping/setup/labelRecord'
import type { BasicSettingsType } from '@/common/housekeeping/variant'
import { getTimeText } from '@/core/dates/dateTexts'
import { zubTitle } from '@/core/zubs/wording'
import { mark, t, tKey } from '@/i18n/lang'
import { getToday } from '@/lib/dates/calendar'
import { ucfirst } from '@/lib/text'

/** The title of a variant's screens. A zub may have its own word for housekeeping. */
export function getVariantTitle(type: BasicSettingsType): string {
  if (type === 'ppm') return t('Preventive maintenance', 'repairs')
  return zubTitle('housekeeping')
}

export function getCreditsWording(owner: SetupOwner, capital = false): string {
  const word = qvFinishSetup.stateOf(owner)?.settings.creditsWording
  // Without a word of the owner's own, the two standard texts are separate entries, so a language
  // can spell each as it needs.
  if (!word) return capital ? t('Credits', 'housekeeping') : t('credits', 'housekeeping')
  const text = capital ? ucfirst(word) : word
  // A word containing "fix", in upper or lower case, is shown untranslated. Any other is looked up
  // as a key, after `ucfirst`, so the capital form is a key of its own.
  return /fix/i.test(text) ? text : tKey(text, 'housekeeping')
}

/** Minutes after midnight in the member's time format. */
export function etaToString(minutes: number): string {
  const time = getToday()
  // Minutes above 59 carry over into the hours: 870 gives 14:30.
  time.setMinutes(minutes)
  return getTimeText(time)
}

/**
 * Holds the keys, not the translations. `getTooltipForLabel` translates on each call, so a tooltip
 * follows the active language. Roles without an entry, and labels without a role, get an empty
 * text.
 */
const ROLE_TOOLTIPS: Partial<Record<LabelRole, string>> = {
  refresh: mark(
    'Define time span and tasks for room check after room has not been used for some time',
    'housekeeping',
  ),
  linenChange: mark('Define time span and tasks for linen change', 'housekeeping'),
  earlyCheckin: mark('Prioritize rooms according to ETA', 'housekeeping'),
  lateCheckout: mark('Prioritize rooms according to ETD', 'housekeeping'),
  critical: mark('Prioritize rooms with short time between ETD and ETA', 'housekeeping'),
  rush: mark('Manually prioritize cleaning of a room', 'housekeeping'),
}

export function getTooltipForLabel({ role }: Pick<LabelRecord, 'role'>): string {
  const tooltip = role && ROLE_TOOLTIPS[role]
  return tooltip ? tKey(tooltip, 'housekeeping') : ''
}
