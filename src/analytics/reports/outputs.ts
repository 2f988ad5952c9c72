/*
 * Holds the destinations a scheduled report can have, as choices for a form and as text for
 * display.
 */
import { t } from '@/i18n/lang'
import type { Choice } from '@/ui/fields/choice'

/**
 * A function, so labels are translated at each call.
 */
export const outputChoices = (): Choice<string>[] => [
  { value: 'email', label: t('E-mail', 'report') },
  { value: 'article', label: t('Handbook article', 'report') },
  { value: 'handover', label: t('Handover', 'report') },
  { value: 'analytics', label: t('Analytics', 'report') },
]

/**
 * An unknown destination gives an empty text.
 */
export const outputText = (outputAs: string): string =>
  outputChoices().find(({ value }) => value === outputAs)?.label ?? ''
