/*
 * Offers two actions on the member with the given ID; each hands that ID to its own modal, the
 * report wrapping it in an entity mapping.
 */
import { Flag, UserX } from 'lucide'
import { blockedUsersModal, moderationReportModal } from '@/common/moderation/moderationModals'
import { t } from '@/i18n/lang'
import { openOptions } from '@/shell/screen/openOptions'

export function showModerationMenu(ID: number): Promise<void> {
  return openOptions(t('Moderation', 'user'), [
    { label: t('Block user', 'user'), icon: UserX, danger: true, run: () => blockedUsersModal.blockUser(ID) },
    {
      label: t('Report user', 'user'),
      icon: Flag,
      run: () => moderationReportModal.open({ entity: { entity: 'user', entityMapping: { ID } } }),
    },
  ])
}
