/*
 * Drives the screen of memorized entries: it loads them through the shared memorized store,
 * narrows one list by a chosen tag and passes on what is done to an entry. Entries and tags are
 * computed from that store, so no copy of them is kept here.
 */
import { computed, proxyRefs, ref } from 'vue'
import { errorHandler } from '@/core/errors/errorHandler'
import { useLoad } from '@/core/http/useLoad'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { openActivity } from '@/shell/items/openActivity'
import { memorized } from '@/shell/watchList/memorized'
import { memorizeModal } from '@/common/watchList/memorizeModal'
import { filterByTag, type ListType, type WatchListEntryRecord } from '@/shell/watchList/watchListEntry'

export function useMemorizedCtrl() {
  // Read once per call; switchListType changes the address, not this value. Anything but 'favList'
  // means the watch list.
  const listType: ListType = routeParams.get('listType') === 'favList' ? 'favList' : 'watchList'
  const { isLoading, askAgain } = useLoad(() => memorized.load(true))

  const tags = computed(() => memorized.getTags(listType))
  const chosenTag = ref('')
  /** A tag that has gone with its last entry no longer narrows the list. */
  const filterTag = computed(() =>
    tags.value.some(({ name }) => name === chosenTag.value) ? chosenTag.value : '',
  )

  return proxyRefs({
    listType,
    loading: isLoading,
    failed: computed(memorized.hasFailed),
    loadData: askAgain,
    tags,
    filterTag,
    entries: computed(() => filterByTag(memorized.get(listType), filterTag.value)),
    // Choosing the tag in force clears the filter. Only chosenTag is written; filterTag follows
    // from it.
    toggleTag: (name: string) => (chosenTag.value = name === filterTag.value ? '' : name),
    // The watch list is the default and gets an empty query, which also drops other parameters.
    switchListType: (type: ListType) => router.push({ query: type === 'favList' ? { listType: type } : {} }),
    openItem: (entry: WatchListEntryRecord) => openActivity(entry),
    editItem: (entry: WatchListEntryRecord) => memorizeModal(entry.itemType, entry, listType),
    removeItem: (entry: WatchListEntryRecord) =>
      memorized.remove(entry.itemType, entry, listType).catch(errorHandler.errorMessage),
  })
}
