import { tKey } from '@/i18n/lang'
import { ucfirst } from '@/lib/text'
import { edition } from '@/platform/build'

export function appName(): string {
  return ucfirst(tKey(edition.appType, 'mobileApp'))
}
