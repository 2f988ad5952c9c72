import { languageChoice } from '@/core/language/languageChoice'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { setZubColorCss, setZubCss } from '@/core/zubs/zubLook'
import { rootBus } from '@/lib/rootBus'
import { userCore } from '../userCore'

/** The login's own choice of language is over by then. */
const LANGUAGE_SETTLED_MS = 1000

function apply(): void {
  const { zub } = zubGlobals
  if (!zub || !userCore.isLoggedIn()) return
  languageChoice.addLanguage(zub.language, 'zub')
  if (zub.color) setZubColorCss(zub.color)
  setZubCss(userCore.get())
}

/** The server words the settings in the member's language. If this fails, the old wording stays. */
function reloadInNewLanguage(): void {
  if (userCore.isLoggedIn()) zubGlobals.refresh().catch(() => undefined)
}

/** Gives the app the current zub's language, colour and style sheets. */
export function applyZubGlobals(): void {
  rootBus.on('loginComplete', apply)
  rootBus.on('zubGlobalsUpdated', apply)
  rootBus.once('loginComplete', () => {
    setTimeout(() => rootBus.on('language_changed', reloadInNewLanguage), LANGUAGE_SETTLED_MS)
  })
}
