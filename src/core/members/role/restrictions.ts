import { memberZubs, type ModuleKey } from '@/core/session/memberZubs'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { capitalised } from '@/i18n/capitalised'
import { t } from '@/i18n/lang'

/** An area that an outside member can be kept from. The value is the state word that does so. */
export interface Restriction {
  value: string
  text: string
}

/**
 * The restrictions that make sense with the current member's products. One value covers all task tools.
 * Housekeeping and chat can be locked only in the profile form, which asks for the `complete` list.
 */
export function externalRestrictions({ complete = false } = {}): Restriction[] {
  const { wording = {}, products = [] } = zubGlobals.zub ?? {}
  const byModule: [ModuleKey, string, string][] = [
    ['handovers', 'noHandovers', capitalised(wording.handovers ?? t('Handovers', 'handover'))],
    ['news', 'noNews', t('News', 'header')],
    ['ideas', 'noIdeas', t('Ideas', 'header')],
    ['handbook', 'noHandbook', capitalised(wording.handbook ?? t('Handbook', 'handbook'))],
    ['tasks2', 'noTasks', t('Tasks', 'header')],
    ['calendar2', 'noCalendar', t('Calendar', 'header')],
    ['repairTool', 'noRepair', t('Repairs', 'header')],
    ['guestRequest', 'noGuestRequest', t('Guest requests', 'header')],
  ]
  if (complete) byModule.push(['housekeeping', 'noHousekeeping', t('Housekeeping', 'header')])
  const modules = memberZubs.getModules()
  return [
    ...byModule.filter(([module]) => modules.includes(module)).map(([, value, text]) => ({ value, text })),
    ...Object.values(zubs.getTmTools()).map(({ name }) => ({ value: 'noGlitch', text: name })),
    ...(complete && products.includes('chat') ? [{ value: 'noChat', text: t('Chat', 'header') }] : []),
    ...(products.includes('market') ? [{ value: 'noMarket', text: t('Market place', 'header') }] : []),
    { value: 'noMembers', text: t('Members', 'header') },
  ]
}
