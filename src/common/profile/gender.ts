/*
 * Gives the three gender values with their labels, once as genders and once as forms of address.
 */
import { t } from '@/i18n/lang'

export function isGender(value: string): boolean {
  return ['female', 'male', 'diverse'].includes(value)
}

/**
 * A function, so that `t` runs on each call and not once when the module loads.
 */
export const genderChoices = () => [
  { value: 'female', label: t('Female', 'user') },
  { value: 'male', label: t('Male', 'user') },
  { value: 'diverse', label: t('Diverse', 'user') },
]

export const salutationChoices = () => [
  { value: 'female', label: t('Ms', 'user') },
  { value: 'male', label: t('Mr', 'user') },
  { value: 'diverse', label: t('Neutral', 'user') },
]
