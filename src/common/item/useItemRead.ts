import { onScopeDispose, shallowRef, type Ref } from 'vue'
import type { Load } from '@/core/http/useLoad'
import { isFinalRefusal } from '@/core/http/refusals'
import { is_offline } from '@/core/session/connection'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { rootBus } from '@/lib/rootBus'
import { useRetries } from '@/lib/useRetries'
import { isRecord } from '@/lib/wire'
import { upToDate } from '@/shell/items/itemChanges'

type Reading<Detail> = Promise<Detail> | UpdatingPromise<Detail>

export interface ItemReadOptions<Detail> {
  /** Reads the item. In the `background` the member has not asked for it, so it does not count as read. */
  read: (options: { background?: true }) => Reading<Detail>
  /** The first read, whose stored answer shows at once. Without it `read` is the first, too. */
  cachedRead?: () => Reading<Detail>
  /** What has to reach the server before the item is read anew. When it rejects, the item stays as it is shown. */
  beforeReload?: () => Promise<unknown>
  /** Called when the member asks for the item, and with each answer to that. */
  markRead?: (detail?: Detail) => void
  /** The field that holds the item. Lists hear of its state, and a stored one shows with what has happened since. */
  itemIn?: keyof Detail
  /** For more than the failed look with its retry, which `LoadState` gives. */
  onFailure?: (failure: unknown) => void
}

export interface ItemRead<Detail> extends Load<Detail> {
  /** The shown state came without the member asking for it. */
  isFromBackground: Readonly<Ref<boolean>>
  reloadInBackground: () => Promise<void>
  /** Shows the item as a change has left it; reads begun before are out of date. False when the screen is gone. */
  show: (detail: Detail) => boolean
}

/** One item as the server last told it. Of overlapping reads the latest answer stays. */
export function useItemRead<Detail>(options: ItemReadOptions<Detail>): ItemRead<Detail> {
  const { read, cachedRead = () => read({}), beforeReload, markRead, itemIn, onFailure } = options
  const data = shallowRef<Detail>()
  const failure = shallowRef<unknown>()
  const isLoading = shallowRef(false)
  const isFromBackground = shallowRef(false)
  let lastAsked = 0
  let lastShown = 0
  let isGone = false
  onScopeDispose(() => (isGone = true))
  const retries = useRetries(() => readAnew({ isRetry: true }))

  /** Whether an answer to this turn still counts. */
  function settle(turn: number, reason?: unknown): boolean {
    if (isGone || turn < lastShown) return false
    isLoading.value = false
    failure.value = reason
    if (reason === undefined) retries.isOver()
    else if (!isFinalRefusal(reason)) retries.hasFailed()
    return true
  }

  /** `storedAt` is for a detail that the phone has kept. */
  function take(detail: Detail, turn: number, isBackground = false, storedAt?: number): void {
    if (!settle(turn)) return
    lastShown = turn
    isFromBackground.value = isBackground
    const item = itemIn && detail[itemIn]
    const newer = isRecord(item) && storedAt !== undefined && upToDate(item, storedAt, item)
    data.value = itemIn && newer ? { ...detail, [itemIn]: newer } : detail
    if (isRecord(item) && storedAt === undefined) rootBus.emit('itemUpdated', item)
    if (!isBackground) markRead?.(detail)
  }

  async function ask(
    request: () => Reading<Detail>,
    { isBackground = false, isRetry = false } = {},
  ): Promise<void> {
    if (isGone) return
    const turn = ++lastAsked
    const fail = (reason: unknown) => {
      const isNews = !isRetry || isFinalRefusal(reason)
      if (settle(turn, reason ?? new Error('Loading failed')) && isNews) onFailure?.(reason)
    }

    // A retry leaves what is on show until it goes through.
    if (!isRetry) {
      retries.isOver()
      isLoading.value = true
    }
    if (!isBackground) markRead?.()
    const reading = request()
    const storedAt = () => ('each' in reading && reading.isProvisional() ? reading.askedAt() : undefined)
    const onValue = (detail: Detail) => take(detail, turn, isBackground, storedAt())
    if ('each' in reading) await reading.each(onValue, fail).catch(() => undefined)
    else await reading.then(onValue, fail)
  }

  /** Never rejects. */
  async function readAnew(options?: { isRetry: true }): Promise<void> {
    const isReady = await Promise.resolve(beforeReload?.()).then(
      () => true,
      () => false,
    )
    if (isReady) await ask(() => read({}), options)
    else if (options) retries.hasFailed()
  }

  void ask(cachedRead)

  return {
    data,
    failure,
    isLoading,
    isOffline: is_offline,
    retriesItself: true,
    isFromBackground,
    reload: () => readAnew(),
    reloadInBackground: () => ask(() => read({ background: true }), { isBackground: true }),
    show(detail) {
      take(detail, ++lastAsked)
      return !isGone
    },
  }
}
