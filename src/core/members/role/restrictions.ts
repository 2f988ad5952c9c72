import { memberZubs, type ModuleKey } from '@/core/session/memberZubs'
import { userCore } from '@/core/session/userCore'
import { zubTitle } from '@/core/zubs/wording'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'

/** An area that an outside member can be kept from. The value is the state word that does so. */
export interface Restriction {
  value: string
  text: string
}

/** The state words that keep an outside member from a module. */
const MODULE_LOCKS: Partial<Record<ModuleKey, string>> = {
  handovers: 'noHandovers',
  news: 'noNews',
  ideas: 'noIdeas',
  handbook: 'noHandbook',
  tasks2: 'noTasks',
  calendar2: 'noCalendar',
  repairTool: 'noRepair',
  guestRequest: 'noGuestRequest',
  housekeeping: 'noHousekeeping',
}
const TOOL_LOCK = 'noGlitch'

/** Whether the current member is kept from the product wherever they could have it. */
function isLocked(product: string, lock: string | undefined): boolean {
  const { ID } = userCore.get()
  const homes = memberZubs.getActiveZubs().filter(({ products }) => products.includes(product))
  return homes.length > 0 && homes.every(({ users }) => lock && users[ID]?.states?.includes(lock))
}

export const isModuleLocked = (module: ModuleKey) => isLocked(module, MODULE_LOCKS[module])
export const isToolLocked = (productName: string) => isLocked(productName, TOOL_LOCK)

/**
 * The restrictions that make sense with the current member's products. One value covers all task tools.
 * Housekeeping and chat can be locked only in the profile form, which asks for the `complete` list.
 */
export function externalRestrictions({ complete = false } = {}): Restriction[] {
  const { products = [] } = zubGlobals.zub ?? {}
  const byModule: [ModuleKey, string][] = [
    ['handovers', zubTitle('handovers')],
    ['news', t('News', 'header')],
    ['ideas', t('Ideas', 'header')],
    ['handbook', zubTitle('handbook')],
    ['tasks2', t('Tasks', 'header')],
    ['calendar2', t('Calendar', 'header')],
    ['repairTool', t('Repairs', 'header')],
    ['guestRequest', t('Guest requests', 'header')],
  ]
  if (complete) byModule.push(['housekeeping', t('Housekeeping', 'header')])
  const modules = memberZubs.getModules()
  return [
    ...byModule
      .filter(([module]) => modules.includes(module))
      .map(([module, text]) => ({ value: MODULE_LOCKS[module] ?? '', text })),
    ...Object.values(zubs.getTmTools()).map(({ name }) => ({ value: TOOL_LOCK, text: name })),
    ...(complete && products.includes('chat') ? [{ value: 'noChat', text: t('Chat', 'header') }] : []),
    ...(products.includes('market') ? [{ value: 'noMarket', text: t('Market place', 'header') }] : []),
    { value: 'noMembers', text: t('Members', 'header') },
  ]
}
