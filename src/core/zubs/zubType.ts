/*
 * Derives the edition by comparing one zub's domain with three domains from the settings, read
 * once on load.
 */
import { userCore } from '@/core/session/userCore'
import { setting } from '@/platform/settings'
import { zubsCore } from './zubsCore'

export type ZubType = 'quivora' | 'taldrin' | 'esmoor' | 'vorlane'

const otherEditions = [
  ['taldrin', setting('VITE_TALDRIN_DOMAIN')],
  ['esmoor', setting('VITE_ESMOOR_DOMAIN')],
  ['vorlane', setting('VITE_VORLANE_DOMAIN')],
] as const

/** The edition of the member's home zub, by which texts name the product. */
export function getZubType(): ZubType {
  const { ID, homezubID } = userCore.get()
  // The home zub comes first; if it is unknown or has no domain, the zub with the lowest ID stands
  // in.
  const domain = ID
    ? [zubsCore.get()[homezubID], zubsCore.getArray()[0]].find((zub) => zub?.domain)?.domain
    : undefined
  return otherEditions.find(([, editionDomain]) => editionDomain === domain)?.[0] ?? 'quivora'
}
