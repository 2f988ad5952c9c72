import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { memorized } from '@/shell/watchList/memorized'
import MemorizeSheet from './MemorizeSheet.vue'
import type { ListType, WatchedItem } from '@/shell/watchList/watchListEntry'

type MemorizeResult = 'changed' | 'removed'

/** Lets the member edit the item's entry. Gives nothing when there is none, or when they leave without saving. */
export async function memorizeModal(
  itemType: string,
  item: WatchedItem,
  listType: ListType = 'watchList',
): Promise<MemorizeResult | undefined> {
  const entry = memorized.getSingle(itemType, item, listType)
  if (!entry) return undefined
  const sheet: DialogHandle<MemorizeResult> = dialogs.open(MemorizeSheet, { entry, listType })
  return unlessDismissed(sheet)
}
