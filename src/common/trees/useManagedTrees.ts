import { computed, ref } from 'vue'
import { whenOutdated } from '@/core/http/whenOutdated'
import type { Reference } from '@/core/reference/reference'
import type { TreeNode, TreeOperations } from '@/core/reference/tree'
import { user } from '@/core/session/user'

/** The trees of the zubs in which the member may change them, and the node that is on show. */
export function useManagedTrees<Fields>(
  source: Reference<unknown> & TreeOperations<Fields>,
  isAllowedIn: (zubID: number) => boolean,
  startID = 0,
) {
  void source.refresh()
  whenOutdated(() => source.refresh())
  const roots = computed(() =>
    user
      .getSortedZubs()
      .filter(({ ID }) => isAllowedIn(ID))
      .flatMap(({ ID }) => source.get(ID) ?? []),
  )
  const selectedID = ref(startID)
  /** From a root down to the node. */
  const path = computed<TreeNode<Fields>[]>(() => {
    const asked = source.getPath(selectedID.value)
    return asked && roots.value.some(({ ID }) => ID === asked[0]?.ID) ? asked : roots.value.slice(0, 1)
  })
  return {
    roots,
    selectedID,
    path,
    selected: computed(() => path.value.at(-1)),
    parent: computed(() => path.value.at(-2)),
  }
}
