import { computed, shallowRef } from 'vue'

/** The entry that Enter would take: the first, until the arrow keys move it round the list. */
export function useHighlight<Entry>(entries: () => readonly Entry[]) {
  const moved = shallowRef<{ within: readonly Entry[]; to: number }>()
  const index = computed(() => (moved.value?.within === entries() ? moved.value.to : 0))

  function move(step: 1 | -1): void {
    const within = entries()
    if (within.length) moved.value = { within, to: (index.value + step + within.length) % within.length }
  }

  return { index, active: computed(() => entries()[index.value]), move }
}
