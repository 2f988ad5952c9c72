import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import type { ItemKey } from '@/common/form/item/itemKey'
import type { SaveDraft } from '@/common/form/item/saveAsDraft'
import type { SavedItem, SaveExtras } from '@/common/form/item/useItemSave'
import type { TemplateOptions } from '@/common/templates/templateRecord'
import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import type { ItemRef } from '@/shell/items/itemRef'
import type { TaskKey, TaskRecord } from '../../item/taskRecord'
import { toTask } from '../../item/toTask'
import type { WireTask } from '../../item/wireTask'
import type { TaskFormRecord } from '../model/formRecord'
import { buildRequest, type PreparedForm } from './buildRequest'

interface FamilyFacts {
  form: TaskFormRecord
  tool?: () => TmToolRecord | undefined
  /** What a save sends besides the form's fields, or in place of them. */
  further: (isDraft: boolean) => Partial<PreparedForm>
  api: {
    detail: (
      key: TaskKey,
      options: { background: true },
    ) => Promise<{ event: { attachements: AttachmentRecord[] } }>
  }
  /** What opens the saved item. */
  refOf: (event: TaskRecord) => ItemRef
  /** What a draft's hidden item cannot hold. */
  draftOptions: () => TemplateOptions
}

function endpointOf(kind: string, tool?: TmToolRecord): string {
  if (kind === 'EVENT') return 'calendar2/edit'
  return tool?.v2_tasks_type === kind ? `${tool.baseCtrl}/edit` : 'tasks2/edit'
}

/** How `useItemSave` saves the items of the task family, to which appointments belong. */
export function familySave({ form, tool, ...facts }: FamilyFacts) {
  /** The server may confirm a save without naming the item. */
  const toSaved = (event?: TaskRecord): SavedItem => ({
    answer: { success: true, ...(event && { event }) },
    saved: event && { record: event, ref: facts.refOf(event) },
  })

  async function send(prepared: PreparedForm, owner?: TmToolRecord): Promise<TaskRecord | undefined> {
    const request = ajax<{ success?: boolean; event?: WireTask | null }>(endpointOf(form.type, owner))
    const { event } = ensureSuccess(await request.post(buildRequest(prepared, form.type)))
    const item = event && toTask(event)
    return item?.taskID ? item : undefined
  }

  async function save(item: ItemKey | undefined, extras: SaveExtras): Promise<SavedItem> {
    // A new item that is there already, since only the answer was lost, is changed with all its days.
    const editMode = form.editMode || 'future'
    const target = item ? { taskID: item.ID, dayID: item.dayID ?? 0, editMode } : { editMode: false as const }
    return toSaved(await send({ ...form, ...facts.further(false), ...extras, ...target }, tool?.()))
  }

  const saveDraft: SaveDraft = async (taskID, { ticket, templateID }) => {
    const hiddenItem = { taskID, dayID: 0, editMode: taskID ? 'onlyMe' : false } as const
    const marks = { isTemplate: true, isDraft: true }
    const item = await send({ ...form, ...facts.further(true), ...hiddenItem, ...marks, ticket, templateID })
    if (!item) throw new Error('The answer names no draft')
    return { item, options: facts.draftOptions() }
  }

  async function storedFiles({ ID: taskID, dayID = 0 }: ItemKey): Promise<readonly AttachmentRecord[]> {
    return (await facts.api.detail({ taskID, dayID }, { background: true })).event.attachements
  }

  return { toSaved, save, saveDraft, storedFiles }
}
