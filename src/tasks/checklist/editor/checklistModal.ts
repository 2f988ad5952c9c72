import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import type { ChecklistApi } from '../engine/ChecklistApi'
import type { WireChecklist } from '../wire'
import ChecklistDialog from './ChecklistDialog.vue'

interface ChecklistModalOptions {
  headline?: string
  showDeleteButton?: boolean
}

/** Edits a checklist on its own. The result is the saved checklist, or "deleted". */
export function checklistModal(
  api: ChecklistApi,
  options: ChecklistModalOptions = {},
): DialogHandle<WireChecklist | 'deleted'> {
  api.noChecklist = false
  return dialogs.open(ChecklistDialog, { api, ...options })
}
