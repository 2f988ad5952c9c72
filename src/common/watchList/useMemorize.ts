/*
 * Tells whether an item is on the watch list or the bookmark list, and switches either. The flags,
 * the menu entries and a toggle called without a state share one lookup, which counts a missing
 * item as on neither list.
 */
import { Bookmark, BookmarkX, Eye, EyeOff } from 'lucide'
import { computed, toValue, type MaybeRefOrGetter } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { rememberPlace } from '@/core/navigation/rememberPlace'
import { t } from '@/i18n/lang'
import type { MenuAction } from '@/ui/dialogs/menuAction'
import { toast } from '@/ui/toast/toast'
import { memorized } from '@/shell/watchList/memorized'
import { memorizeModal } from './memorizeModal'
import type { ListType, WatchedItem } from '@/shell/watchList/watchListEntry'

/** A detail screen's watch and bookmark buttons. `actions` are ready for its overflow menu. */
export function useMemorize(
  itemType: MaybeRefOrGetter<string>,
  item: MaybeRefOrGetter<WatchedItem | undefined>,
) {
  function isOn(listType: ListType): boolean {
    const subject = toValue(item)
    return subject !== undefined && memorized.isMemorized(toValue(itemType), subject, listType)
  }

  /** An open menu goes on saying what it did when another phone of the member's changes the list. */
  const { run: toggle } = useAction(async (listType: ListType, isShownOn: boolean = isOn(listType)) => {
    // Type and item are read before any waiting, so the request and the sheet concern the same
    // item even if the getters give another by then.
    const type = toValue(itemType)
    const subject = toValue(item)
    if (!subject) return
    if (isShownOn) {
      await memorized.remove(type, subject, listType)
      toast.success(t('Saved', 'mobileApp'))
      return
    }
    // Has to come before the request: the sheet opens only if the member is still at this place
    // afterwards. Otherwise a toast confirms the addition.
    const isThere = rememberPlace()
    await memorized.add(type, subject, undefined, listType)
    if (isThere() && memorized.getShowOptions(listType)) void memorizeModal(type, subject, listType)
    else toast.success(t('Saved', 'mobileApp'))
  })

  const isMemorized = computed(() => isOn('watchList'))
  const isFavored = computed(() => isOn('favList'))

  const actions = computed<MenuAction[]>(() => {
    if (!toValue(item)) return []
    const [isWatched, isMarked] = [isMemorized.value, isFavored.value]
    const watch = isWatched
      ? { label: t('Remove from memorized', 'home'), icon: EyeOff }
      : { label: t('Memorize', 'home'), icon: Eye }
    const bookmark = isMarked
      ? { label: t('Remove bookmark', 'home'), icon: BookmarkX }
      : { label: t('Bookmark', 'home'), icon: Bookmark }
    // Each entry hands over the state its label was made from. Under "Remove bookmark" that is
    // true, so a tap removes, even if the item has left the list meanwhile.
    return [
      { ...watch, run: () => toggle('watchList', isWatched) },
      { ...bookmark, run: () => toggle('favList', isMarked) },
    ]
  })

  return { isMemorized, isFavored, toggle, actions }
}
