import { user } from '@/core/session/user'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'

// The sheets load on demand: the PIN lock, which offers the first, is part of every start.

/** Resolves with the new PIN, or with nothing when the member gives up. */
export async function changePinModal(
  userID: number,
  { canLogout = false } = {},
): Promise<string | undefined> {
  const { default: sheet } = await import('./ChangePinSheet.vue')
  const dialog: DialogHandle<string> = dialogs.open(sheet, { userId: userID, canLogout })
  return unlessDismissed(dialog)
}

export const changeOwnPin = () => changePinModal(user.get().ID, { canLogout: true })

export async function changePasswordModal(userID: number): Promise<void> {
  const { default: sheet } = await import('./ChangePasswordSheet.vue')
  await unlessDismissed(dialogs.open(sheet, { userId: userID }))
}

export async function resetPasswordModal(userID: number, zubID: number): Promise<void> {
  const { default: sheet } = await import('./ResetPasswordSheet.vue')
  await unlessDismissed(dialogs.open(sheet, { userId: userID, zubId: zubID }))
}
