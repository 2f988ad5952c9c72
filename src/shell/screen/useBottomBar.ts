import { computed, onScopeDispose, type Ref } from 'vue'
import { rootBus } from '@/lib/rootBus'
import { pageFlags } from './pageFlags'

/** An item shown in a dialog brings its own bar, and must leave that of the screen below when it goes. */
let bars = 0

/** For a screen's action bar: whether it should show. The comment field takes it away while the keyboard is up. */
export function useBottomBar(): Readonly<Ref<boolean>> {
  bars++
  rootBus.emit('bottomBarPresent', true)
  onScopeDispose(() => rootBus.emit('bottomBarPresent', --bars > 0))
  return computed(() => pageFlags.showbottombar)
}
