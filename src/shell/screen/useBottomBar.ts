import { computed, onScopeDispose, type Ref } from 'vue'
import { rootBus } from '@/lib/rootBus'
import { pageFlags } from './pageFlags'

/** For a screen's action bar: whether it should show. The comment field takes it away while the keyboard is up. */
export function useBottomBar(): Readonly<Ref<boolean>> {
  rootBus.emit('bottomBarPresent', true)
  onScopeDispose(() => rootBus.emit('bottomBarPresent', false))
  return computed(() => pageFlags.showbottombar)
}
