import { proxyRefs, ref, shallowReactive, watch } from 'vue'
import { whenOutdated } from '@/core/http/whenOutdated'
import { appHistory } from '@/core/navigation/appHistory'
import { routeParams } from '@/core/navigation/routeParams'
import { rootBus } from '@/lib/rootBus'
import { useLeftPages } from '@/shell/list/paging/useLeftPages'
import { usePagedList } from '@/shell/list/paging/usePagedList'
import { notifications } from '@/shell/notifications/notifications'
import { hideNewMomentNotices } from '../momentNotices'
import type { MomentRecord } from '../momentRecord'
import { momentsApi, type MomentsAnswer } from '../momentsApi'

export interface FeedFilters {
  zubID?: number
  /** Only the moments of this member. */
  userID?: number
}

/** The moments that the member may read, newest first. `filters` is reactive. */
export function useMomentsFeed(filters: () => FeedFilters) {
  const list = usePagedList<MomentRecord, MomentsAnswer>({
    request: () => {
      const { zubID, userID } = filters()
      return { url: momentsApi.listing, query: { zubID, createrID: userID } }
    },
    entries: momentsApi.momentsIn,
    keyOf: ({ ID }) => String(ID),
    itemOf: (moment) => moment,
  })
  /** Those whose comments are unfolded. */
  const openIDs = shallowReactive(new Set<number>())
  const tellChange = (moment: MomentRecord) => rootBus.emit('itemUpdated', moment)

  const placeOf = () =>
    Object.values(filters()).some(Boolean) ? undefined : { name: 'list/moments', of: '' }

  // A failure of either shows in `failed`.
  function reload(discard = false): Promise<void> {
    const place = placeOf()
    return list.reload({ discard, place, useStore: discard && place !== undefined }).catch(() => undefined)
  }
  const refresh = (background = false) =>
    list.isLoaded.value ? list.refresh({ background }).catch(() => undefined) : reload()

  /** The moment that was touched last: whoever leaves from there comes back to it. */
  let lastEntry = routeParams.get('lastEntry')
  const returnTo = ref<string>()
  const subject = () => Object.values(filters()).join()
  const leftPages = useLeftPages(list, `/moments/${filters().userID ?? ''}`, () => ({
    of: subject(),
    lastEntry,
  }))
  async function open(): Promise<void> {
    if (!(await leftPages.restore(placeOf()))) return reload(true)
    returnTo.value = lastEntry
    await refresh()
  }
  function notePlace({ ID }: MomentRecord): void {
    if (lastEntry === String(ID)) return
    lastEntry = String(ID)
    appHistory.noteForReturn({ lastEntry })
  }

  function toggleComments({ ID }: MomentRecord): void {
    if (!openIDs.delete(ID)) openIDs.add(ID)
  }

  watch(subject, () => {
    openIDs.clear()
    void reload(true)
  })

  whenOutdated((reason) => {
    if (reason === 'news') void refresh(true)
    // What is being written under a moment must not be pulled away.
    else if (!openIDs.size) void (reason === 'forced' ? reload() : refresh())
  })

  // Each reload shows what has been told of until then. Later moments are news again.
  watch(
    () =>
      list.isLoaded.value &&
      !list.isFromStore.value &&
      !list.isFromBackground.value &&
      list.loading.value !== 'reload' &&
      list.failed.value !== 'reload' &&
      notifications.state.initialLoaded,
    (hasSeen) => hasSeen && hideNewMomentNotices(filters()),
  )
  void open()

  return proxyRefs({
    items: list.items,
    isLoaded: list.isLoaded,
    isFromStore: list.isFromStore,
    isFromBackground: list.isFromBackground,
    loading: list.loading,
    failed: list.failed,
    hasMore: list.hasMore,
    loadMore: list.loadMore,
    reload,
    refresh: () => refresh(),
    outdatedKeys: list.outdatedKeys,
    renew: list.renew,
    returnTo,
    notePlace,
    tellChange,
    openIDs,
    toggleComments,
  })
}
