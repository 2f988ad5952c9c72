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

interface ChecklistSource {
  item?: TaskRecord
  /** Describes the new item, where there is none yet. */
  subject?: ChecklistSubject
  /** Copies the item's checklist into a new item. */
  cleanCopy?: boolean
  /** Holds the item's files. */
  uploadApi?: UploadApi
}

export const checklistOf = (item?: TaskRecord) =>
  item?.attachements.findLast(({ role }) => role === 'checklist')?.item

/** The live checklist of an item. Nothing in a zub that has no checklists. */
export function getChecklistApi({
  item,
  subject,
  cleanCopy = false,
  uploadApi,
}: ChecklistSource): ChecklistApi | undefined {
  const owner = item ? subjectOf(item, cleanCopy) : subject
  if (!user.hasProduct('tmChecklists', owner?.zubID)) return undefined

  const checklist = checklistOf(item)
  const options = { ...optionsOf(owner?.type), cleanCopy }
  const recipients = getChecklistRecipients(item)
  const api = checklists.getApi('tm2/checklists', owner, checklist, item?.clResponses, recipients, options)

  if (item && uploadApi) api.setUploadApi(uploadApi)
  if (item && checklist) void api.extendChecklistInfos(item)
  api.checklistModeF(item?.options.finishType ?? 'one')
  api.noChecklist = !checklist && !options.cannotRemoveChecklist
  api.showTitle = false
  api.showChecklistMode = false
  return api
}
