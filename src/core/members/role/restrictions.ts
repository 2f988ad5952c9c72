import { memberZubs, type ModuleKey } from '@/core/session/memberZubs'
import { userCore } from '@/core/session/userCore'
import { zubTitle } from '@/core/zubs/wording'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { areaLocks } from './areaLocks'

/** An area that an outside member can be kept from, as the forms offer it. */
export interface Restriction {
  /** The state of a member who is. */
  value: string
  text: string
}

/** What members call the areas that can be told apart for each of them. Reactive. */
const areaTexts = {
  handovers: () => zubTitle('handovers'),
  news: () => t('News', 'header'),
  ideas: () => t('Ideas', 'header'),
  handbook: () => zubTitle('handbook'),
  tasks2: () => t('Tasks', 'header'),
  calendar2: () => t('Calendar', 'header'),
  repairTool: () => t('Repairs', 'header'),
  guestRequest: () => t('Guest requests', 'header'),
  housekeeping: () => t('Housekeeping', 'header'),
  chat: () => t('Chat', 'header'),
  market: () => t('Market place', 'header'),
  members: () => t('Members', 'header'),
}

const restrictionOf = (area: keyof typeof areaTexts): Restriction => ({
  value: areaLocks[area],
  text: areaTexts[area](),
})

/** Those that every form and label names. */
const MODULES = [
  ...(['handovers', 'news', 'ideas', 'handbook'] as const),
  ...(['tasks2', 'calendar2', 'repairTool', 'guestRequest'] as const),
]

/** Whether the current member is kept from the product wherever they could have it. */
function isLocked(product: string, lock: string | undefined): boolean {
  const { ID } = userCore.get()
  const homes = memberZubs.getActiveZubs().filter(({ products }) => products.includes(product))
  return homes.length > 0 && homes.every(({ users }) => lock && users[ID]?.states?.includes(lock))
}

const moduleLocks: Partial<Record<ModuleKey, string>> = areaLocks
export const isModuleLocked = (module: ModuleKey) => isLocked(module, moduleLocks[module])
export const isToolLocked = (productName: string) => isLocked(productName, areaLocks.taskTools)

/**
 * The restrictions that make sense with the current member's products. One value covers all task tools.
 * Housekeeping and chat can be locked only in the profile form, which asks for the `complete` list.
 */
export function externalRestrictions({ complete = false } = {}): Restriction[] {
  const { products = [] } = zubGlobals.zub ?? {}
  const modules = memberZubs.getModules()
  return [
    ...MODULES.filter((module) => modules.includes(module)).map(restrictionOf),
    ...(complete && modules.includes('housekeeping') ? [restrictionOf('housekeeping')] : []),
    ...Object.values(zubs.getTmTools()).map(({ name }) => ({ value: areaLocks.taskTools, text: name })),
    ...(complete && products.includes('chat') ? [restrictionOf('chat')] : []),
    ...(products.includes('market') ? [restrictionOf('market')] : []),
    restrictionOf('members'),
  ]
}

/** Those whose state words are among these. Reactive. */
export const restrictionsIn = (states: readonly string[] = []): Restriction[] =>
  ([...MODULES, 'market', 'members'] as const)
    .map(restrictionOf)
    .filter(({ value }) => states.includes(value))
