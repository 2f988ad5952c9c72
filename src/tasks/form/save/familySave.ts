import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import type { ItemKey } from '@/common/form/itemKey'
import type { SaveDraft, SavedItem, SaveExtras } from '@/common/form/useItemSave'
import { ifNoLonger } from '@/common/item/ifGone'
import type { TemplateOptions } from '@/common/templates/templateRecord'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import type { ItemRef } from '@/shell/items/itemRef'
import type { TaskKey, TaskRecord } from '../../item/taskRecord'
import type { TaskFormRecord } from '../model/formRecord'
import type { PreparedForm } from './buildRequest'
import { store, type SaveAnswer } from './store'

interface FamilyFacts {
  form: TaskFormRecord
  kind: () => string
  tool?: () => TmToolRecord | undefined
  /** What only a save of the item itself sends. */
  further?: () => Partial<PreparedForm>
  api: {
    isThere: (key: TaskKey) => Promise<boolean>
    detail: (
      key: TaskKey,
      options: { background: true },
    ) => Promise<{ event: { dayID: number; attachements: AttachmentRecord[] } }>
  }
  /** What opens the saved item. */
  refOf: (event: TaskRecord) => ItemRef
  draftFields?: () => Partial<PreparedForm>
  /** What a draft's hidden item cannot hold. */
  draftOptions: () => TemplateOptions
}

/** How `useItemForm` saves the items of the task family, to which appointments belong. */
export function familySave({ form, kind, tool, ...facts }: FamilyFacts) {
  function toSaved(answer: SaveAnswer): SavedItem {
    const { event } = answer
    return {
      answer,
      saved: event && { record: event, ref: facts.refOf(event) },
    }
  }

  /** A try without an answer may have moved it to another day. Without one, the server finds it wherever it is. */
  async function presentDay({ ID: taskID, dayID = 0 }: ItemKey): Promise<number> {
    const hasMoved = await ifNoLonger(facts.api.isThere({ taskID, dayID }))
    if (!hasMoved) return dayID
    return (await facts.api.detail({ taskID, dayID: 0 }, { background: true })).event.dayID
  }

  return {
    toSaved: (event: TaskRecord): SavedItem => toSaved({ success: true, event }),

    async save(item: ItemKey | undefined, extras: SaveExtras): Promise<SavedItem> {
      // A new item that is there already, since only the answer was lost, is changed with all its days.
      const editMode = form.editMode || 'future'
      const dayID = item && (extras.isInDoubt ? await presentDay(item) : (item.dayID ?? 0))
      const target = item ? { taskID: item.ID, dayID, editMode } : { editMode: false as const }
      const prepared = { ...form, ...facts.further?.(), ...extras, ...target }
      return toSaved(await store(prepared, kind(), tool?.()))
    },

    async saveDraft(...[taskID, { ticket }]: Parameters<SaveDraft>): ReturnType<SaveDraft> {
      const hiddenItem = { taskID, dayID: 0, editMode: taskID ? 'onlyMe' : false } as const
      const draft = {
        ...form,
        ...facts.draftFields?.(),
        ...hiddenItem,
        ticket,
        isTemplate: true,
        isDraft: true,
      }
      const { event } = await store(draft, kind())
      if (!event) throw new Error('The answer names no draft')
      return { item: event, options: facts.draftOptions() }
    },

    async storedFiles({ ID: taskID, dayID = 0 }: ItemKey): Promise<readonly AttachmentRecord[]> {
      return (await facts.api.detail({ taskID, dayID }, { background: true })).event.attachements
    },
  }
}
