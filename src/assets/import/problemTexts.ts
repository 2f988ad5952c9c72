/*
 * Words the problems of an import row; the Record type demands a text for each of them.
 */
import { t } from '@/i18n/lang'
import type { Problem } from './review'

export const problemTexts = (): Record<Problem, string> => ({
  duplicate: t('Name exists already', 'asset'),
  type: t('Type not recognised', 'asset'),
  location: t('Location not recognised', 'asset'),
})
