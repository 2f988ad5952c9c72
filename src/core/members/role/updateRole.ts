/*
 * Saves a member's role in one request. For the role "external" a dialog first asks which areas to
 * lock, and its answer travels along as `externalOptions`; for other roles that field is null.
 */
import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { type DialogHandle, dialogs } from '@/ui/dialogs/dialogs'
import type { UserRecord } from '../records'
import { externalRestrictions } from './restrictions'

async function askForRestrictions({ ID, name }: UserRecord): Promise<string[] | undefined> {
  // The options are worked out from the current zub's products, so the zub must have arrived as
  // well as the sheet's code.
  const [sheet] = await Promise.all([import('./RestrictionsSheet.vue'), zubGlobals.promise])
  const dialog: DialogHandle<string[]> = dialogs.open(sheet.default, {
    name,
    options: externalRestrictions(),
    states: zubs.getUser(ID, zubGlobals.zub?.ID)?.states ?? [],
  })
  return unlessDismissed(dialog)
}

/**
 * For administrators: saves the record's `role`, asking first what an outside member is to be kept from.
 * Resolves false when that question is dismissed.
 */
export async function updateRole(member: UserRecord): Promise<boolean> {
  const externalOptions = member.role === 'external' ? await askForRestrictions(member) : null
  // Only a dismissed dialog ends here. Null and an empty list both go on to the request.
  if (externalOptions === undefined) return false
  const change = { userID: member.ID, role: member.role, externalOptions }
  ensureSuccess(await ajax<{ success: boolean }>('admin/changeRole').post(change))
  return true
}
