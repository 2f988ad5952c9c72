import { computed, watch, type Ref } from 'vue'
import { haveSameRefs } from './picker'
import type { SearchApi } from './SearchApi'

/** Keeps a list of records and a picker's selection the same, whichever of the two changes. */
export function useSelectionModel<Model>(searchApi: () => SearchApi<Model>, model: Ref<Model[]>): void {
  const results = computed(() => model.value.map((record) => searchApi().modelToResult(record)))

  watch(
    [results, searchApi],
    ([wanted, api]) => {
      if (!haveSameRefs(wanted, api.list)) api.selectList(wanted)
    },
    { immediate: true },
  )

  watch(
    () => searchApi().list,
    (list) => {
      if (haveSameRefs(list, results.value)) return
      // Records that stay are handed back as they came: the search may not know them, or not yet.
      const held = new Map(results.value.map(({ ref }, index) => [ref, model.value[index]]))
      model.value = list
        .map((result) => held.get(result.ref) ?? searchApi().resultToModel(result))
        .filter((record) => record !== null)
    },
  )
}
