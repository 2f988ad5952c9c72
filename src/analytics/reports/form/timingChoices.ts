/*
 * Supplies the choices for when a report repeats, with labels in the member's language. They are
 * functions rather than constants, so labels are looked up at each call. The numbered lists count
 * from 1, and the form keeps and sends those numbers as they are.
 */
import { lang, t, tn } from '@/i18n/lang'
import type { Choice } from '@/ui/fields/choice'
import type { RepeatBasis } from '../schedule'

/**
 * lang.day has Sunday at 0. The shift starts the week on Monday and puts Sunday last: index 0 asks
 * for day 1, index 6 for day 0. The form's weekdays array relies on this order.
 */
export const weekdayNames = (): string[] => Array.from({ length: 7 }, (_, index) => lang.day((index + 1) % 7))

const numbered = (labels: readonly string[]): Choice<number>[] =>
  labels.map((label, index) => ({ value: index + 1, label }))

export const weekdayChoices = () => numbered(weekdayNames())
export const monthChoices = () => numbered(Array.from({ length: 12 }, (_, index) => lang.month(index)))
export const dayChoices = () => numbered(Array.from({ length: 31 }, (_, index) => String(index + 1)))

/**
 * The position is the stored value, so "Last" is 5 and the order must not change.
 */
export const weekChoices = () =>
  numbered([
    t('First', 'report'),
    t('Second', 'report'),
    t('Third', 'report'),
    t('Fourth', 'report'),
    t('Last', 'report'),
  ])

export const repeatChoices = (): Choice<RepeatBasis | 'once'>[] => [
  { value: 'once', label: t('Once', 'report') },
  { value: 'daily', label: t('Daily', 'report') },
  { value: 'weekly', label: t('Weekly', 'report') },
  { value: 'monthly', label: t('Monthly', 'report') },
  { value: 'yearly', label: t('Yearly', 'report') },
]

/** "Every day" or "Every 3 days". */
export function stepText(basis: RepeatBasis, step: number): string {
  const count = { '%number': step }
  switch (basis) {
    case 'daily':
      return tn('Every day', 'Every %number days', step, 'report', count)
    case 'weekly':
      return tn('Every week', 'Every %number weeks', step, 'report', count)
    case 'monthly':
      return tn('Every month', 'Every %number months', step, 'report', count)
    case 'yearly':
      return tn('Every year', 'Every %number years', step, 'report', count)
  }
}

const MOST_STEPS = 12

/**
 * The list grows with a larger current step, so that a stored step of 20 still finds its choice
 * among 20 entries.
 */
export const stepChoices = (basis: RepeatBasis, current: number): Choice<number>[] =>
  Array.from({ length: Math.max(MOST_STEPS, current) }, (_, index) => ({
    value: index + 1,
    label: stepText(basis, index + 1),
  }))
