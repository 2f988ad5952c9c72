import { onScopeDispose, shallowRef, type Ref } from 'vue'
import { useLoad, type Load, type Reading } from '@/core/http/useLoad'
import { rootBus } from '@/lib/rootBus'
import { isRecord } from '@/lib/wire'
import { upToDate } from '@/shell/items/itemChanges'

export interface ItemReadOptions<Detail> {
  /** Reads the item. In the `background` the member has not asked for it, so it does not count as read. */
  read: (options: { background?: true }) => Promise<Detail>
  /** The server takes every read for the member's own, so nothing is read that they have not asked for. */
  everyReadCounts?: true
  /** The first read, whose stored answer shows at once. Without it `read` is the first, too. */
  cachedRead?: () => Reading<Detail>
  /** What has to reach the server before the item is read anew. When it rejects, the item stays as it is shown. */
  beforeReload?: () => Promise<unknown>
  /** Called with the server's answer to what the member has asked for. */
  markRead?: (detail: Detail) => void
  /** The field that holds the item. Lists hear of its state, and a stored one shows with what has happened since. */
  itemIn?: keyof Detail
  /** For more than the failed look with its retry, which `LoadState` gives. */
  onFailure?: (failure: unknown) => void
  /** Coming back into view after a shorter pause does not read the item anew. */
  staleAfterMs?: number
}

export interface ItemRead<Detail> extends Load<Detail> {
  /** The shown state came without the member asking for it. */
  isFromBackground: Readonly<Ref<boolean>>
  reloadInBackground: () => Promise<void>
  /** Shows the item as a change has left it; reads begun before are out of date. False when the screen is gone. */
  show: (detail: Detail) => boolean
}

/** `useLoad` for one item. The server and the lists hear of what the member has read. */
export function useItemRead<Detail>({
  read,
  everyReadCounts,
  cachedRead,
  beforeReload,
  markRead,
  itemIn,
  ...options
}: ItemReadOptions<Detail>): ItemRead<Detail> {
  const isFromBackground = shallowRef(false)
  let isFirst = true
  /** The member has not asked for what is being read. */
  let isBackground = false
  /** What the member has last asked for is there. */
  let hasCome = false
  let isGone = false
  onScopeDispose(() => (isGone = true))

  // `useItemNews` reads it anew for what concerns it.
  const load = useLoad(ask, undefined, { ...options, take, ignoresNews: true })

  function ask(): Reading<Detail> {
    isBackground = hasCome = false
    if (!isFirst) return askAgain()
    isFirst = false
    return cachedRead?.() ?? read({})
  }

  async function askAgain(): Promise<Detail> {
    try {
      await beforeReload?.()
    } catch {
      if (load.data.value) return load.data.value
    }
    return read({})
  }

  function askInBackground(): Promise<Detail> {
    isBackground = true
    return read({ background: true })
  }

  function take(detail: Detail, shown?: Detail, storedAt?: number): Detail {
    hasCome = storedAt === undefined
    if (detail === shown) return detail
    isFromBackground.value = isBackground
    if (hasCome && !isBackground) markRead?.(detail)
    if (!itemIn) return detail
    const item = detail[itemIn]
    if (!isRecord(item)) return detail
    if (storedAt === undefined) {
      rootBus.emit('itemUpdated', item)
      return detail
    }
    const newer = upToDate(item, storedAt, item)
    return newer ? { ...detail, [itemIn]: newer } : detail
  }

  return {
    ...load,
    isFromBackground,
    async reloadInBackground() {
      // One that overtakes what the member has asked for stands in for it.
      if (!hasCome) await load.refresh(ask)
      else if (!everyReadCounts) await load.refresh(askInBackground)
    },
    show(detail) {
      if (isGone) return false
      isBackground = false
      load.show(take(detail))
      return true
    },
  }
}
