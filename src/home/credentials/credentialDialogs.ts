import { user } from '@/core/session/user'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'

// The sheets load on demand, because the PIN lock, which opens the first of them, is part of every start.
const ChangePinSheet = lazyDialog(() => import('./ChangePinSheet.vue'))
const ChangePasswordSheet = lazyDialog(() => import('./ChangePasswordSheet.vue'))
const ResetPasswordSheet = lazyDialog(() => import('./ResetPasswordSheet.vue'))

/** Resolves with the new PIN, or with nothing when the member gives up. */
export async function changePinModal(
  userID: number,
  { canLogout = false } = {},
): Promise<string | undefined> {
  const dialog: DialogHandle<string> = dialogs.open(
    ChangePinSheet,
    { userId: userID, canLogout },
    { rank: canLogout ? 'lock' : undefined },
  )
  return unlessDismissed(dialog)
}

export const changeOwnPin = () => changePinModal(user.get().ID, { canLogout: true })

export async function changePasswordModal(userID: number): Promise<void> {
  await unlessDismissed(dialogs.open(ChangePasswordSheet, { userId: userID }))
}

export async function resetPasswordModal(userID: number, zubID: number): Promise<void> {
  await unlessDismissed(dialogs.open(ResetPasswordSheet, { userId: userID, zubId: zubID }))
}
