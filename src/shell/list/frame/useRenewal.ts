import { watch, type Ref } from 'vue'
import { useSteadyRows } from './useSteadyRows'
import { whenNear } from './whenNear'

interface RenewedList {
  items: unknown
  loading: string | null
  failed: string | null
  sectionsHidden?: readonly string[]
  outdatedKeys: () => ReadonlySet<string>
  renew: (keys: string[]) => unknown
}

/**
 * Has the pages of a refreshed list read anew as their rows, which `data-anchor` names, come into sight. What is being read stays
 * there meanwhile.
 */
export function useRenewal(root: Readonly<Ref<HTMLElement | null>>, list: () => RenewedList): void {
  useSteadyRows(root, () => list().items)
  watch(
    () => [root.value, list().loading, list().failed, list().sectionsHidden],
    (_now, _before, onCleanup) => {
      const { loading, failed, outdatedKeys, renew } = list()
      if (!root.value || loading || failed === 'reload') return
      const keys = outdatedKeys()
      const keyOf = ({ dataset }: HTMLElement) => dataset.anchor ?? ''
      const rows = [...root.value.querySelectorAll<HTMLElement>('[data-anchor]')]
      const old = rows.filter((row) => keys.has(keyOf(row)))
      if (old.length) onCleanup(whenNear(old, (near) => void renew(near.map(keyOf))))
    },
    { flush: 'post' },
  )
}
