import { shallowReactive } from 'vue'
import {
  hasRef,
  refsOf,
  withAdded,
  withoutRef,
  type Picker,
  type SearchResult,
  type SheetConfig,
} from '../frame/picker'

/** The sheet's working copy of a selection. The picker's own list changes only when the sheet ends. */
export function createDraft(picker: Picker, config: SheetConfig) {
  const draft = shallowReactive({
    picker,
    config,
    isSingle: picker.maxSelected === 1,
    list: [...picker.list],
    text: config.query ?? (config.freetext === 'text' ? picker.freeTextQuery : ''),

    type(text: string): void {
      draft.text = text
    },

    /** The entry that a typed text makes, where the picker takes such. */
    freeTagOf(text: string): SearchResult | undefined {
      if (!text) return undefined
      return config.freetext === 'tags' ? { ref: text } : picker.freeTagOf?.(text)
    },

    /** Answers whether the entry is ticked afterwards. */
    async add(result: SearchResult): Promise<boolean> {
      if (hasRef(draft.list, result)) return true
      if (!(await picker.mayAdd(result, draft.list))) return false
      draft.list = withAdded(draft.list, [result], picker.maxSelected)
      return true
    },

    remove(result: SearchResult): void {
      draft.list = withoutRef(draft.list, result)
    },

    async selectAll(shown: readonly SearchResult[]): Promise<void> {
      const selectable = await picker.selectable(shown)
      draft.list = withAdded(draft.list, selectable)
    },

    deselectAll(shown: readonly SearchResult[]): void {
      const refs = refsOf(shown)
      draft.list = draft.list.filter(({ ref }) => !refs.has(ref))
    },
  })
  return draft
}

export type Draft = ReturnType<typeof createDraft>
