/*
 * Opens the sheets for reports and for blocked members, and carries a block through from the
 * question to its outcome. Blocking keeps to one order: fetch the name, ask, send, then tell the
 * result. The name comes first because the question and the message of success contain it, and the
 * text of a failure may.
 */
import { errorHandler } from '@/core/errors/errorHandler'
import { LostAnswer, sendWatched } from '@/core/errors/lostAnswer'
import { userService } from '@/core/members/userService'
import { t } from '@/i18n/lang'
import { alert } from '@/shell/screen/alert'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import BlockedUsersSheet from './BlockedUsersSheet.vue'
import { moderationApi, type ReportEntity } from './moderationApi'
import { blockFailureText } from './moderationFailure'
import ReportSheet from './ReportSheet.vue'

export const moderationReportModal = {
  open: ({ entity }: { entity: ReportEntity }): DialogHandle<'submitted'> =>
    dialogs.open(ReportSheet, { entity }),
}

export const blockedUsersModal = {
  open: (): DialogHandle<void> => dialogs.open(BlockedUsersSheet, {}),

  /** Asks first, and tells the member how it went. True once that member is blocked. */
  async blockUser(userID: number): Promise<boolean> {
    // This and the question stand outside the `try`: if either rejects, so does `blockUser`,
    // instead of returning false.
    const name = await userService.getUserName(userID)
    const named = { '%userName': name }
    const isSure = await askToConfirm({
      headline: t('Block user', 'user'),
      text: t(
        'By blocking a user, all user-created content by this user will be hidden for you. Admins will be notified to review the blocking. Do you really want to block %userName?',
        'user',
        named,
      ),
      cancel: t('Cancel', 'user'),
      confirm: t('Block user', 'user'),
      danger: true,
    })
    if (!isSure) return false
    try {
      await sendWatched(() => moderationApi.block(userID), 'action')
    } catch (failure) {
      // A lost answer goes to the common error handler. Any other failure is worded here, with the
      // name filled in.
      if (failure instanceof LostAnswer) errorHandler.errorMessage(failure)
      else void alert(blockFailureText(failure, name))
      return false
    }
    // Not awaited, so that the caller gets its true without waiting for the alert.
    void alert(
      t(
        '%userName successfully blocked. You can un-block the user in your personal settings menu.',
        'user',
        named,
      ),
    )
    return true
  },
}
