/*
 * Builds the checklist editor for a label by asking the shared checklists module for an API of
 * type 'label' and then setting its display state. The caller passes the stored checklist if there
 * is one.
 */
import { checklists } from '@/tasks/checklist/checklists'
import type { ChecklistApi } from '@/tasks/checklist/engine/ChecklistApi'
import type { WireChecklist } from '@/tasks/checklist/wire'

interface LabelSubject {
  zubID: number
  /**
   * Missing while the label has not been saved; the API then gets null.
   */
  labelID?: number
  /** Both are missing for the label's own checklist. */
  routineID?: number
  settingCondition?: string
}

export function getLabelChecklistApi(subject: LabelSubject, checklist?: WireChecklist): ChecklistApi {
  const api = checklists.getApi(
    'housekeeping/checklists',
    { ...subject, labelID: subject.labelID ?? null, type: 'label' },
    checklist,
    null,
    null,
    {
      cannotRemoveChecklist: true,
      hideKeepResponses: true,
      buttons: [
        { ...checklists.getButtonConfig('addCheckpoint'), position: 10 },
        { ...checklists.getButtonConfig('addInspection'), position: 11 },
      ],
    },
  )
  api.checklistModeF('alone')
  api.showTitle = false
  api.showChecklistMode = false
  // Without a stored checklist the editor starts in the "none" state, which useEditLabel reads
  // when it validates and saves.
  api.noChecklist = !checklist
  return api
}
