/*
 * Derives from a loaded profile and the session's rights what the viewer may edit, save and reset.
 * The member's home zub decides on the edit right and the locked fields, the current zub on hidden
 * fields and administration.
 */
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import { ucfirst } from '@/lib/text'
import { toFlag, type WireFlag } from '@/lib/wire'
import { isUser } from '@/shell/members/memberFacts'
import { creationRights, type ProfileSource } from './loadProfile'

export type ProfileAccess = ReturnType<typeof profileAccess>

const setKeys = (flags: Record<string, WireFlag> = {}) =>
  Object.keys(flags).filter((key) => toFlag(flags[key]))

/** What the acting member may do to this profile. Reactive. */
export function profileAccess({ zub, member, managedByUserSync }: ProfileSource) {
  const me = user.get()
  const homeZubID = member?.homezubID ?? zub.ID
  // A new member has no home zub yet, so the current one takes its place.
  const homeZub = member ? zubs.get()[homeZubID] : zub
  const isOther = member !== undefined && !isUser(member.ID)
  const isAdmin = user.getUserIsAdmin(me, zub.ID)

  const allowEdit = !isOther || rights.hasAccess(homeZubID, 'profile', 'edit')
  const allowEditCurrentZub = isOther && rights.hasAccess(zub.ID, 'profile', 'edit')
  const { showForAdmins, ...hideable } = zub.hideProfileInfos ?? {}
  // In one's own profile no field counts as hidden.
  const hiddenFieldsReadOnly = isOther && !toFlag(showForAdmins) ? setKeys(hideable) : []
  // The zub hides "email" under the key "hideEmail".
  const isHidden = (field: string) => hiddenFieldsReadOnly.includes(`hide${ucfirst(field)}`)
  const lockedFields = managedByUserSync ? setKeys(homeZub?.userProfileRestrictions?.lockedProfileFields) : []
  // The zub's `resetPassword` value picks the entry; a value without one shows no reset button.
  const mayReset: Partial<Record<string, boolean>> = {
    enabled: user.getUserIsAdmin(me, homeZubID),
    enabledForMainAdmin: user.getUserIsMainAdmin(me, homeZubID),
  }

  // `maySave` reaches further than `allowEdit`: an administrator of the current zub may save even
  // while `isReadOnly` holds for every field.
  return {
    ...creationRights(zub),
    isAdmin,
    allowEdit,
    maySave: allowEdit || allowEditCurrentZub || isAdmin,
    hasLockedFields: lockedFields.length > 0,
    isReadOnly: (field: string) => !allowEdit || lockedFields.includes(field) || isHidden(field),
    isEmailHidden: isHidden('email'),
    groupsConfigurable: isAdmin && (!member || zubs.isUserInZub(member.ID, zub.ID)),
    personnelNumberActive: toFlag(homeZub?.personnelNumberActive),
    showResetPwdBtn: isOther && (mayReset[zub.resetPassword?.value ?? ''] ?? false),
    disableChangePin: isOther && Boolean(member.passwordsDisabled),
  }
}
