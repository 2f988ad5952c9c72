/*
 * Joins a typed text to the candidates and keeps a highlight on the resulting list. `searchFull`
 * only stores the request, from which the computed values follow; `clearSearch` drops it, which
 * empties the list.
 */
import { computed, shallowRef } from 'vue'
import { useHighlight } from '../sheet/useHighlight'
import { suggest } from './suggest'
import { useCandidates, type AutocompleteOptions } from './useCandidates'

/** Suggestions for a typed text, with a highlight. They fill in by themselves when names or trees arrive late. */
export function useAutocomplete(options: () => AutocompleteOptions & { reverse?: boolean }) {
  const { candidates, load } = useCandidates(options)
  const asked = shallowRef<{ text: string; limit: number }>()

  const found = computed(() => asked.value && suggest(candidates.value, asked.value.text, asked.value.limit))
  const autocompleteList = computed(() => {
    const entries = found.value?.entries ?? []
    return options().reverse ? entries.toReversed() : entries
  })
  const { active, index, move } = useHighlight(() => autocompleteList.value)

  function searchFull(text: string, limit = 10): void {
    // After a failed load only the first request, or the first after `clearSearch`, tries again.
    // Further typing does not, since `asked` is set by then.
    if (load.failure.value && !asked.value) void load.reload()
    asked.value = { text, limit }
  }

  return {
    autocompleteList,
    moreResults: computed(() => found.value?.moreResults ?? false),
    selected: active,
    selectedIndex: index,
    load,
    searchFull,
    move,
    clearSearch: () => void (asked.value = undefined),
  }
}
