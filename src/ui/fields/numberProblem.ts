import { t } from '@/i18n/lang'
import { numberText } from '@/lib/typedNumber'

export interface NumberLimits {
  min?: number
  max?: number
}

function limitsText({ min, max }: NumberLimits): string {
  if (min !== undefined && max !== undefined) return `${numberText(min)} – ${numberText(max)}`
  return min === undefined ? `≤ ${numberText(max ?? 0)}` : `≥ ${numberText(min)}`
}

/** An example is given in the phone's own way of writing. */
export const noNumber = (example: number): string =>
  t('Please enter a number, such as %number', 'asset', { '%number': numberText(example) })

/** What is wrong with a number in a field that has limits. */
export function outOfLimits(number: number, limits: NumberLimits): string | undefined {
  const { min = -Infinity, max = Infinity } = limits
  if (number >= min && number <= max) return undefined
  const text =
    number > max ? t('The number is too big!', 'checklist') : t('The number is too small!', 'checklist')
  return `${text} (${limitsText(limits)})`
}
