/*
 * Registers the listeners that accompany a session and starts the login between them, in one pass
 * meant to run once, since a repeat would add the progress listeners again.
 */
import { languageChoice } from '@/core/language/languageChoice'
import { pinCheck } from '@/core/pin/pinCheck'
import { appEvents } from '@/platform/appEvents'
import { onInit } from '@/platform/onInit'
import { trackActivity } from './activity'
import { setUpWaitForConnection } from './connection'
import { loginProcess } from './loginProcess'
import { followLoginProgress } from './loginProgress'
import { followBaseDataHints } from './upkeep/baseDataRefresher'
import { startDailyCheck } from './upkeep/dailyCheck'
import { guardAgainstMemberChange } from './upkeep/memberChange'
import { handleInAppLinks, setEditionFavicon } from './upkeep/pageLinks'
import { applyZubGlobals } from './upkeep/zubGlobalsApplier'

/** Starts the automatic login and everything that accompanies a session for the app's life. */
export function startSession(): void {
  trackActivity()
  onInit.ready(setUpWaitForConnection)
  languageChoice.addDefaultLanguages()
  // Comes before `loginProcess()`, whose first call already reports 10 percent; a listener added
  // after it could miss that step.
  followLoginProgress()
  applyZubGlobals()
  handleInAppLinks()
  setEditionFavicon()
  // Base data hints are followed only after a login, so never for a visitor.
  void loginProcess().then(followBaseDataHints)
  guardAgainstMemberChange()
  startDailyCheck()
  onInit.ready(() => appEvents.on('resume', () => pinCheck.run()))
}
