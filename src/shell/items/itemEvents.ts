import { rootBus } from '@/lib/rootBus'
import type { ItemRef } from './itemRef'

/**
 * What happens to an item of any area. The records are the areas' own, so listeners look only for the fields by
 * which they know an item.
 */
declare module '@/lib/rootBus' {
  interface AppEvents {
    /** An item was changed or loaded anew. Lists take its fields over into their entry. */
    itemUpdated: [item: object]
    itemRemoved: [item: object]
    /** The item was changed from outside its detail, which reads it anew if it is open. */
    itemChanged: [item: ItemRef]
  }
}

/** Tells lists, details and the menu's drafts that a form has changed the item. What is new shows once a list is read again. */
export function announceEdit(item: object): void {
  rootBus.emit('itemUpdated', item)
  rootBus.emit('draftChange')
}
