/*
 * Builds the app's display name from the translated, capitalised `edition.appType`.
 */
import { capitalised } from '@/i18n/capitalised'
import { tKey } from '@/i18n/lang'
import { edition } from '@/platform/build'

export function appName(): string {
  return capitalised(tKey(edition.appType, 'mobileApp'))
}
