import { computed, proxyRefs, shallowRef } from 'vue'
import { toggled } from '@/lib/collections/toggled'
import { secondTap } from '@/ui/gestures/secondTap'
import { useBackStep } from '../../screen/useBackStep'

/** The entries of a list that the member has picked for an action on all of them. A step back ends the selection. */
export function useSelection<ID extends number | string>(allIDs: () => readonly ID[]) {
  /** Nothing while no selection is under way. */
  const chosen = shallowRef<readonly ID[]>()

  /** The list's rows and bar mean something else by then, and may lie under the finger. */
  function change(entries: readonly ID[] | undefined): void {
    if (Boolean(entries) !== Boolean(chosen.value)) void secondTap.keepOut()
    chosen.value = entries
  }
  const end = () => change(undefined)
  useBackStep(() => chosen.value !== undefined, end)

  return proxyRefs({
    isActive: computed(() => chosen.value !== undefined),
    /** Without what the list no longer has. */
    selectedItems: computed(() => {
      const listed = new Set(allIDs())
      return (chosen.value ?? []).filter((ID) => listed.has(ID))
    }),
    start: () => change([]),
    end,
    toggleSelection(one: ID): void {
      if (!secondTap.isSecond()) chosen.value = toggled(chosen.value ?? [], one)
    },
    selectAll: () => (chosen.value = allIDs()),
  })
}

export type Selection<ID extends number | string> = ReturnType<typeof useSelection<ID>>
