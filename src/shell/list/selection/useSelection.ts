import { computed, proxyRefs, shallowRef } from 'vue'
import { toggled } from '@/lib/collections/toggled'
import { useBackStep } from '../../screen/useBackStep'

/** The entries of a list that the member has picked for an action on all of them. A step back ends the selection. */
export function useSelection<ID extends number | string>(allIDs: () => readonly ID[]) {
  /** Nothing while no selection is under way. */
  const chosen = shallowRef<readonly ID[]>()

  const end = () => void (chosen.value = undefined)
  useBackStep(() => chosen.value !== undefined, end)

  return proxyRefs({
    isActive: computed(() => chosen.value !== undefined),
    /** Without what the list no longer has. */
    selectedItems: computed(() => {
      const listed = new Set(allIDs())
      return (chosen.value ?? []).filter((ID) => listed.has(ID))
    }),
    start: () => void (chosen.value = []),
    end,
    toggleSelection: (one: ID) => void (chosen.value = toggled(chosen.value ?? [], one)),
    selectAll: () => (chosen.value = allIDs()),
  })
}

export type Selection<ID extends number | string> = ReturnType<typeof useSelection<ID>>
