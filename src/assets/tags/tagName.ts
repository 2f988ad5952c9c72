/*
 * Numbers the tags from one: index 0 becomes 1.
 */
import { t } from '@/i18n/lang'

export const tagName = (index: number): string => t('Smart tag %number', 'asset', { '%number': index + 1 })
