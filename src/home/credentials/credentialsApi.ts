/*
 * Reads the password rules for a member or a zub and sends changes of PIN and password. Both reads
 * fall back to the same default rules, so callers always get a list once the request has
 * succeeded. The password changes go through sendForToken, the PIN change does not.
 */
import type { PasswordRule } from '@/common/password/passwordPolicy'
import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { sendForToken } from '@/core/session/newToken'

interface TokenAnswer {
  xsrf_token?: string
}

export const DEFAULT_PASSWORD_RULES: PasswordRule[] = [{ generalSettings: true, charCount: 8 }]

export const credentialsApi = {
  async rulesFor(userID: number): Promise<PasswordRule[]> {
    const answer = await ajax<{ settings?: PasswordRule[] | null }>('admin/getSecuritySettingsForUser').post({
      userID,
    })
    // A missing or null field brings in the default; an empty list counts as the server's answer
    // and stays.
    return answer.settings ?? DEFAULT_PASSWORD_RULES
  },

  /** The rules of the current zub, for a member who does not exist yet. */
  async rulesOfZub(): Promise<PasswordRule[]> {
    const answer = await ajax<{ settings?: { settings?: PasswordRule[] } | null }>(
      'admin/getSecuritySettings',
    ).get()
    return answer.settings?.settings ?? DEFAULT_PASSWORD_RULES
  },

  changePin: (change: { userID: number; pwd: string; newPin: string }) =>
    ajax('user/changePin').post(change).then(ensureSuccess),

  // The request is handed over as a function, so sendForToken is the one that starts it.
  changePassword: (change: { userID: number; oldPWD: string; newPWD: string }) =>
    sendForToken(() => ajax<TokenAnswer>('user/changePassword').post(change).then(ensureSuccess)),

  resetPassword: (reset: { userID: number; zubID: number; newPWD: string; reason: string }) =>
    sendForToken(() => ajax<TokenAnswer>('user/resetPassword').post(reset).then(ensureSuccess)),
}
