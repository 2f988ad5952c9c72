import { languageChoice } from '@/core/language/languageChoice'
import { onInit } from '@/platform/onInit'
import { trackActivity } from './activity'
import { setUpWaitForConnection } from './connection'
import { loginProcess } from './loginProcess'
import { followLoginProgress } from './loginProgress'

/** Starts the automatic login and everything that accompanies a session for the app's life. */
export function startSession(): void {
  trackActivity()
  onInit.ready(setUpWaitForConnection)
  languageChoice.addDefaultLanguages()
  followLoginProgress()
  void loginProcess()
}
