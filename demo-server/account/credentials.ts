/*
 * Answers the demo server's requests about password rules, PINs and passwords. The handlers look
 * members up in the demo's shared state and change them in place, so a new password or PIN holds
 * for whatever request comes next. When members change a password by giving the old one, the
 * caller's session also gets a new token, which travels back in the same answer.
 */
import { randomUUID } from 'node:crypto'
import type { PasswordRule } from '@/common/password/passwordPolicy'
import type { Api, Call } from '../api'
import { memberOf } from '../hotel/hotel'
import { GROUP } from '../hotel/ids'
import { badRequest, refuse } from '../refusals'
import { findSession } from '../session/sessions'
import type { Demo } from '../state'

export const passwordRules: PasswordRule[] = [
  { generalSettings: true, charCount: 8, atLeastOneNumber: true },
  { affectedGroups: [GROUP.management], charCount: 10, atLeastOneCapitalLetter: true },
]

/** A change of password ends the old token. */
export function rotateToken(demo: Demo, call: Call): { xsrf_token: string } {
  const session = findSession(demo, call) ?? badRequest('no session')
  session.xsrfToken = randomUUID()
  return { xsrf_token: session.xsrfToken }
}

export function credentialRoutes(api: Api): void {
  const { demo } = api

  api.get('admin/getSecuritySettings', () => ({ success: true, settings: { settings: passwordRules } }))

  api.post('admin/getSecuritySettingsForUser', ({ body }) => {
    const { groupIDs } = memberOf(demo, body.number('userID'))
    // A rule without `affectedGroups` applies to everyone. A member of management therefore gets
    // both rules, anyone else only the first.
    const settings = passwordRules.filter(
      ({ affectedGroups }) => affectedGroups?.some((ID) => groupIDs.includes(Number(ID))) ?? true,
    )
    return { success: true, settings }
  })

  api.post('user/changePin', ({ body, userID }) => {
    const member = memberOf(demo, body.number('userID', userID))
    // A member who has just logged in and is asked for a PIN need not give the password again.
    const isAskedFor = member.ID === userID && member.followUp !== undefined
    // The password is compared before the new PIN is looked at, so a wrong password is what gets
    // reported when both are bad.
    if (!isAskedFor && body.text('pwd') !== (member.password ?? '')) refuse('wrongPwd')
    // Digits only, with no upper length: 0000 passes, 123 and 12a4 do not.
    if (!/^\d{4,}$/.test(body.text('newPin'))) badRequest('newPin must be four or more digits')
    member.pin = body.text('newPin')
    member.record.mobilePinNotSet = false
    return { success: true }
  })

  api.post('user/changePassword', (call) => {
    const member = memberOf(demo, call.body.number('userID'))
    // A wrong old password is an ordinary answer with `success: false` and a reason, unlike the
    // PIN route, which refuses.
    if (call.body.text('oldPWD') !== member.password)
      return { success: false, reason: 'The old password is incorrect.' }
    member.password = call.body.text('newPWD')
    // The caller has to take the token from this answer, since its session no longer holds the old
    // one.
    return { success: true, ...rotateToken(demo, call) }
  })

  api.post('user/resetPassword', ({ body, userID }) => {
    // The right is checked on the caller, while the password below is set on the member named in
    // the body.
    if (!memberOf(demo, userID).record.isAdmin) refuse('no rights')
    if (!body.has('reason') || !body.has('zubID')) badRequest('reason and zubID are required')
    memberOf(demo, body.number('userID')).password = body.text('newPWD')
    return { success: true }
  })
}
