import type { ItemKey } from '@/common/form/itemKey'
import type { SaveDraft, SavedItem, SaveExtras } from '@/common/form/useItemSave'
import type { TemplateOptions } from '@/common/templates/templateRecord'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { t } from '@/i18n/lang'
import type { ItemRef } from '@/shell/items/itemRef'
import type { TaskRecord } from '../../item/taskRecord'
import type { TaskFormRecord } from '../model/formRecord'
import type { PreparedForm } from './buildRequest'
import { isHeadlineTooLong, showSaveFailure } from './saveFailure'
import { store } from './store'

interface FamilyFacts {
  form: TaskFormRecord
  kind: () => string
  tool?: () => TmToolRecord | undefined
  /** What only a save of the item itself sends. */
  further?: () => Partial<PreparedForm>
  /** What else follows once the server has the item. */
  onStored?: (event: TaskRecord) => void
  /** What opens the saved item. */
  refOf: (event: TaskRecord) => ItemRef
  draftFields?: Partial<PreparedForm>
  /** What a draft's hidden item cannot hold. */
  draftOptions: () => TemplateOptions
}

/** How `useItemForm` saves the items of the task family, to which appointments belong. */
export function familySave({
  form,
  kind,
  tool,
  further,
  onStored,
  refOf,
  draftFields,
  draftOptions,
}: FamilyFacts) {
  return {
    async save(item: ItemKey | undefined, extras: SaveExtras): Promise<SavedItem> {
      const target = item ? { taskID: item.ID, dayID: item.dayID ?? 0 } : { editMode: false as const }
      const answer = await store({ ...form, ...further?.(), ...extras, ...target }, kind(), tool?.())
      const { event } = answer
      if (event) onStored?.(event)
      return { answer, saved: event && { record: event, ref: refOf(event) } }
    },

    async saveDraft(...[taskID, { ticket }]: Parameters<SaveDraft>): ReturnType<SaveDraft> {
      const hiddenItem = { taskID, dayID: 0, editMode: taskID ? 'onlyMe' : false } as const
      const draft = { ...form, ...draftFields, ...hiddenItem, ticket, isTemplate: true, isDraft: true }
      const { event } = await store(draft, kind())
      if (!event) throw new Error('The answer names no draft')
      return { item: event, options: draftOptions() }
    },

    refusals: (failure: unknown): { headline?: string } =>
      isHeadlineTooLong(failure) ? { headline: t('The title is too long.', 'tasks') } : {},
    tellFailure: (failure: unknown): void => showSaveFailure(failure, kind()),
  }
}
