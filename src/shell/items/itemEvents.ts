import { rootBus } from '@/lib/rootBus'
import type { ItemRef } from './itemRef'

/**
 * What happens to an item of any area. The records are the areas' own, so listeners look only for the fields by
 * which they know an item.
 */
declare module '@/lib/rootBus' {
  interface AppEvents {
    /** A form has made the item. */
    itemCreated: [item: object]
    /** An item was changed or loaded anew. Lists take its fields over into their entry. */
    itemUpdated: [item: object]
    /** A form has changed the item, which may now belong elsewhere in a list or no longer in it. */
    updateListing: [item: object]
    itemRemoved: [item: object]
    /** The item was changed from outside its detail, which reads it anew if it is open. */
    itemChanged: [item: ItemRef]
  }
}

/** Tells lists, details and the menu's drafts that a form has saved the item. */
export function announceSave(item: object, { isNew }: { isNew: boolean }): void {
  if (isNew) {
    rootBus.emit('itemCreated', item)
    return
  }
  rootBus.emit('itemUpdated', item)
  rootBus.emit('updateListing', item)
  rootBus.emit('draftChange')
}
