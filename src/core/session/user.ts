import { languageChoice } from '@/core/language/languageChoice'
import { updateUser } from './currentMember'
import { initSession } from './initSession'
import { login, loginAgain, ssoLogin } from './login'
import { setLoggedOut } from './logout'
import { memberZubs } from './memberZubs'
import { userCore } from './userCore'

/** The current member and their login session. What it answers is reactive. */
export const user = {
  /** The `ID` is 0 while nobody is logged in. */
  get: userCore.get,
  isLoggedIn: userCore.isLoggedIn,
  update: userCore.update,
  updateUser,
  ...memberZubs,
  ...languageChoice,

  login,
  loginAgain,
  ssoLogin,
  initSession,
  setLoggedOut,
}
