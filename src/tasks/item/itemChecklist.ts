import type { UploadApi } from '@/common/uploads/uploads'
import { user } from '@/core/session/user'
import { checklists } from '../checklist/checklists'
import type { ChecklistApi } from '../checklist/engine/ChecklistApi'
import type { ChecklistOptions } from '../checklist/engine/state'
import type { ChecklistSubject } from '../checklist/records'
import { getChecklistRecipients } from './involvement'
import { keyOf, type TaskRecord } from './taskRecord'

/** Walks and inspections consist of their checklist, and offer their own kind of quest first. */
function optionsOf(type: string | undefined): ChecklistOptions {
  const own = type === 'WALK' ? 'addCheckpoint' : type === 'INSPECTION' && 'addInspection'
  const buttons = (['addCheckpoint', 'addInspection'] as const).map((id) => ({
    ...checklists.getButtonConfig(id),
    ...(id === own && { position: -20 }),
  }))
  return own ? { type, cannotRemoveChecklist: true, buttons } : { buttons }
}

function subjectOf(item: TaskRecord, cleanCopy: boolean): ChecklistSubject {
  const { zubID, type, title, showResults } = item
  return { ...(!cleanCopy && keyOf(item)), zubID, type, title, displayQuestDiagram: showResults }
}

/**
 * The checklist interface of an item, or without one of the new item that `subject` describes. Nothing in a zub
 * that has no checklists. With `cleanCopy` the item's checklist is copied into a new item.
 */
export function getChecklistApi(
  item: TaskRecord | null | undefined,
  subject?: ChecklistSubject | null,
  cleanCopy = false,
  uploadApi?: UploadApi,
): ChecklistApi | undefined {
  const owner = item ? subjectOf(item, cleanCopy) : subject
  if (!user.hasProduct('tmChecklists', owner?.zubID)) return undefined

  const checklist = item?.attachements?.findLast(({ role }) => role === 'checklist')?.item
  const options = { ...optionsOf(owner?.type), cleanCopy }
  const recipients = getChecklistRecipients(item ?? undefined)
  const api = checklists.getApi('tm2/checklists', owner, checklist, item?.clResponses, recipients, options)

  if (item && uploadApi) api.setUploadApi(uploadApi)
  if (item && checklist) void api.extendChecklistInfos(item)
  api.checklistModeF(item?.options.finishType ?? 'one')
  api.noChecklist = !checklist && !options.cannotRemoveChecklist
  api.showTitle = false
  api.showChecklistMode = false
  return api
}
