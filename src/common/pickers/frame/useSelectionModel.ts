import { computed, watch } from 'vue'
import { haveSameRefs, withAdded } from './picker'
import type { SearchApi, Selection } from './SearchApi'

/**
 * Lets a search pick for a field. What the field stands for is the search's selection, so that there is no second one that could
 * differ, and only what the member picks changes it.
 */
export function useSelectionModel<Model>(
  searchApi: () => SearchApi<Model>,
  model: () => readonly Model[],
  text: () => string,
  change: (models: Model[], text: string) => void,
): void {
  const results = computed(() => model().map((record) => searchApi().modelToResult(record)))

  const selection = computed<Selection>({
    get: () => ({ list: withAdded([], results.value), text: text() }),
    set(chosen) {
      if (haveSameRefs(chosen.list, selection.value.list) && chosen.text === text()) return
      // Records that stay are handed back as they came: the search may not know them, or not yet.
      const held = new Map(results.value.map(({ ref }, index) => [ref, model()[index]]))
      const records = chosen.list.map((result) => held.get(result.ref) ?? searchApi().resultToModel(result))
      change(
        records.filter((record) => record !== null),
        chosen.text,
      )
    },
  })

  watch(searchApi, (api) => (api.state.selection = selection), { immediate: true })
}
