import { roomLocations } from '@/core/reference/roomLocations'
import { guestRequestTypes, repairType, taskCategories } from '@/core/reference/typeTrees'
import { toNumber, type WireNumber } from '@/lib/wire'
import type { EntryKind, QuestMeta } from '../records'
import type { ChecklistState } from './state'

export interface OwningItem {
  locationID?: WireNumber | null
  /** The path down to the item's place. */
  location?: readonly { ID?: WireNumber; name: string }[] | string | null
}

/** The tree from which an entry of that kind takes its category. */
export function typeTreeOf(kind: EntryKind | null | undefined) {
  if (kind === 'guest') return guestRequestTypes
  return kind === 'task' ? taskCategories : repairType
}

/** An option stays as it is stored while its tree is missing: an empty list would erase it at the next save. */
function convert(meta: QuestMeta): void {
  if (meta.createRepair) {
    meta.createEntry = 'repair'
    delete meta.createRepair
  }

  const { location, locExtra, type } = meta
  if (!Array.isArray(location) && roomLocations.isResolved && (location || locExtra)) {
    const place = location ? roomLocations.getSearchInputValue(location) : null
    meta.location = place ? [place] : []
    if (locExtra) meta.location.push({ type: 'tag', name: locExtra, shortName: locExtra })
  }

  const tree = typeTreeOf(meta.createEntry)
  if (type && !Array.isArray(type) && tree.isResolved) {
    const category = tree.getSearchInputValue(type)
    meta.type = category ? [category] : []
  }
}

function takePlace(state: ChecklistState, item: OwningItem): void {
  const listed = typeof item.location === 'object' ? item.location?.at(-1) : undefined
  const ID = toNumber(listed ? listed.ID : item.locationID) || undefined
  const name = listed?.name ?? roomLocations.find(ID ?? 0)?.name
  if (ID ?? name) state.defaultLocation = { ID, name }
}

/** Turns the quests' stored IDs into picker values, and takes over the item's place. Never rejects. */
export async function extendChecklistInfos(state: ChecklistState, item: OwningItem): Promise<void> {
  // An answer may be quicker than the trees, which only add the place's name.
  takePlace(state, item)
  const trees = [roomLocations, repairType, guestRequestTypes, taskCategories]
  await Promise.allSettled(trees.map(async (tree) => tree.load()))

  for (const quest of state.checklist.quests) convert(quest.meta)
  takePlace(state, item)
}
