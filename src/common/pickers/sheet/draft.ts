import { computed, shallowReactive, shallowRef } from 'vue'
import {
  hasRef,
  refsOf,
  withAdded,
  withoutRef,
  type Picker,
  type SearchResult,
  type SheetConfig,
} from '../frame/picker'

/**
 * What the picker holds with the member's changes. These reach the picker only when the sheet ends. Meanwhile what it holds may
 * change too, as when that has only just been loaded.
 */
export function createDraft(picker: Picker, config: SheetConfig) {
  const removed = shallowRef<ReadonlySet<string>>(new Set())
  const added = shallowRef<readonly SearchResult[]>([])
  const list = computed({
    get(): readonly SearchResult[] {
      const kept = picker.list.filter(({ ref }) => !removed.value.has(ref))
      return withAdded(kept, added.value, picker.maxSelected)
    },
    set(wanted) {
      const [held, refs] = [refsOf(picker.list), refsOf(wanted)]
      removed.value = new Set([...held].filter((ref) => !refs.has(ref)))
      added.value = wanted.filter(({ ref }) => !held.has(ref))
    },
  })

  const draft = shallowReactive({
    picker,
    config,
    isSingle: picker.maxSelected === 1,
    text: config.query ?? (config.freetext === 'text' ? picker.freeTextQuery : ''),

    get list() {
      return list.value
    },
    set list(wanted) {
      list.value = wanted
    },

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
