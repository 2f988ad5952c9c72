import { languageChoice } from '@/core/language/languageChoice'
import { updateRole } from '@/core/members/role/updateRole'
import { clearAuth, getSettings, setAuth, setSettings } from './auth'
import { setMember, updateUser } from './currentMember'
import { checkIfOutDated } from './entryRoutes'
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
  set: setMember,
  updateUser,
  updateRole,
  ...memberZubs,
  ...languageChoice,

  login,
  loginAgain,
  ssoLogin,
  initSession,
  checkIfOutDated,
  setLoggedOut,
  setAuth,
  clearAuth,
  getSettings,
  setSettings,
}
