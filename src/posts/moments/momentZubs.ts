import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import type { ZubRecord } from '@/core/zubs/records'
import { t } from '@/i18n/lang'

/** The member's zubs in which they may read or write moments, the current one first. Reactive. */
export function momentZubs(action: 'read' | 'write'): ZubRecord[] {
  return user
    .getSortedZubs()
    .filter(({ ID, products }) => products.includes('moments') && rights.hasAccess(ID, 'moment', action))
}

/** What invites the members of a zub to post. */
export function sharingMomentsText(zub: Pick<ZubRecord, 'products' | 'momentSettings'> | undefined): string {
  const { shareWording, shareWordingText } = zub?.momentSettings ?? {}
  if (shareWording === 'custom' && shareWordingText) {
    return t('Share your latest %companyNameOrText moment...', 'moments', {
      '%companyNameOrText': shareWordingText,
    })
  }
  return zub?.products.includes('morvaine')
    ? t('Share your latest Morvaine moment...', 'moments')
    : t('Share your latest moment...', 'moments')
}
