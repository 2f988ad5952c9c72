import { onScopeDispose, shallowRef, type Ref } from 'vue'
import type { Load } from '@/core/http/useLoad'
import { is_offline } from '@/core/session/connection'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'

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
  const { read, cachedRead = () => read({}), beforeReload, markRead, onFailure } = options
  const data = shallowRef<Detail>()
  const failure = shallowRef<unknown>()
  const isLoading = shallowRef(false)
  const isFromBackground = shallowRef(false)
  let lastAsked = 0
  let lastShown = 0
  let isGone = false
  onScopeDispose(() => (isGone = true))

  /** Whether an answer to this turn still counts. */
  function settle(turn: number, reason?: unknown): boolean {
    if (isGone || turn < lastShown) return false
    isLoading.value = false
    failure.value = reason
    return true
  }

  function take(detail: Detail, turn: number, isBackground: boolean): void {
    if (!settle(turn)) return
    lastShown = turn
    isFromBackground.value = isBackground
    data.value = detail
    if (!isBackground) markRead?.(detail)
  }

  async function ask(request: () => Reading<Detail>, isBackground = false): Promise<void> {
    if (isGone) return
    const turn = ++lastAsked
    const onValue = (detail: Detail) => take(detail, turn, isBackground)
    const fail = (reason: unknown) => {
      if (settle(turn, reason ?? new Error('Loading failed'))) onFailure?.(reason)
    }

    isLoading.value = true
    if (!isBackground) markRead?.()
    const reading = request()
    if ('each' in reading) await reading.each(onValue, fail).catch(() => undefined)
    else await reading.then(onValue, fail)
  }

  /** Never rejects. */
  async function reload(): Promise<void> {
    const isReady = await Promise.resolve(beforeReload?.()).then(
      () => true,
      () => false,
    )
    if (isReady) await ask(() => read({}))
  }

  void ask(cachedRead)

  return {
    data,
    failure,
    isLoading,
    isOffline: is_offline,
    isFromBackground,
    reload,
    reloadInBackground: () => ask(() => read({ background: true }), true),
    show(detail) {
      take(detail, ++lastAsked, false)
      return !isGone
    },
  }
}
