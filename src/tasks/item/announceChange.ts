import { rootBus } from '@/lib/rootBus'
import { keyOf, type TaskKey } from './taskRecord'

/** Work that began on an earlier screen has changed the item, whose detail may be open by now. */
export function announceChange(item: TaskKey): void {
  rootBus.emit('itemChanged', { itemType: 'taskEvent', info: keyOf(item) })
}
