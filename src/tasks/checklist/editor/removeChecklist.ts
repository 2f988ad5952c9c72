import { t } from '@/i18n/lang'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import type { ChecklistApi } from '../engine/ChecklistApi'

/** Asks, then switches the item's checklist off and empties it. Tells whether it did. */
export async function removeChecklist(api: ChecklistApi): Promise<boolean> {
  const isConfirmed = await askToConfirm({
    headline: t('Confirmation', 'checklist'),
    text: t('Are you sure, you want to remove the whole list?', 'checklist'),
    cancel: t('Cancel', 'checklist'),
    confirm: t('Remove checklist', 'checklist'),
    danger: true,
  })
  if (isConfirmed) {
    api.noChecklist = true
    api.checklist.quests = []
  }
  return isConfirmed
}
