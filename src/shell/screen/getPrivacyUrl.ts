import { user } from '@/core/session/user'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { path } from '@/lib/path'
import { setting } from '@/platform/settings'

/** The privacy page for the zub's product, in the member's language. */
export function getPrivacyUrl(wording = zubGlobals.zub?.wording, language = user.getLanguage()): string {
  const product = wording?.quivora ?? 'quivora'
  return setting('VITE_PRIVACY_PAGE') + path`${product}/${language.slice(0, 2)}`
}
