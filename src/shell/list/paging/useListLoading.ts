import { computed, onScopeDispose, ref, shallowRef, watch } from 'vue'
import type { StoredPlace } from '@/core/http/ajax'
import { isLackOfNetwork } from '@/core/http/refusals'
import { whenOutdated } from '@/core/http/whenOutdated'
import { ENTRY_POSITION_KEYS } from '@/core/navigation/listPosition'
import { parseId } from '@/lib/wire'
import { signatureOf, without } from '../filters/filters'
import { withPeriodFromToday } from '../filters/period'
import type { ListConfig } from '../listConfig'
import type { ListPlace } from '../listPlace'
import { listRequest } from '../listRequest'
import { showLoadError } from './showLoadError'
import type { PageAnswer } from './pages'
import { useLeftPages } from './useLeftPages'
import { usePagedList } from './usePagedList'

/** Keeps a list's entries in step with its address, and reads them anew on request, when the app resumes and with the bell. */
export function useListLoading<Item extends object, Answer extends PageAnswer>(
  config: ListConfig<Item, Answer>,
  { address, ids, filters, usualFilters, selected, listStyle, keepsList }: ListPlace,
) {
  /** A request to the view to bring this entry into sight. */
  const returnTo = shallowRef<{ anchor: string }>()
  /** Counts the reloads from the first page that went through. */
  const reloads = ref(0)

  const onLoadError = config.onLoadError ?? showLoadError
  const paged = usePagedList<Item, Answer>({
    request: () => listRequest(config, address.latest()),
    entries: config.entries,
    holds: (item) => config.holds?.(item, filters.value) ?? true,
    keyOf: ids.anchorOf,
    itemOf: config.itemOf,
    onSuccess: config.onSuccess,
    // Of a missing network, the notice above the stored entries tells enough.
    onMistake: (error) => !isLackOfNetwork(error) && onLoadError(error),
  })

  /**
   * The first page with the usual filters is stored, and only that, so that each list takes little room. Of the others,
   * the one that was read last stays until the app ends.
   */
  function placeOf(): StoredPlace | undefined {
    if (config.storesAll) return undefined
    const signature = signatureOf(filters.value)
    const { path, storedAs: name = path } = config
    const usual = usualFilters()
    if (usual && signature === signatureOf(usual))
      return { name: `list${name}`, of: path + signatureOf(withPeriodFromToday(usual)) }
    return { name, of: path + signature, isPassing: true }
  }

  let loadedFor: string | undefined
  let hasEnded = false
  onScopeDispose(() => (hasEnded = true))
  const leftPages = useLeftPages(paged, config.path, () => ({
    of: loadedFor,
    lastEntry: address.latest().lastEntry,
  }))

  /** An entry is shown in place of the list. */
  const hasEntryAbove = () => selected.value !== undefined && !config.noSingleItem
  let wasCovered = false

  /**
   * Loads the list that the address names, unless only one entry is asked for. If it is there already, it is brought up to date on
   * the way back from an entry.
   */
  async function followAddress(): Promise<void> {
    const isCovered = hasEntryAbove()
    const isBack = wasCovered && !isCovered
    wasCovered = isCovered
    if (config.ready) await config.ready()
    if (hasEnded) return
    if (selected.value && !keepsList()) return
    const { listPos, lastEntry } = address.params.value
    const signature = signatureOf(filters.value)
    if (signature !== loadedFor) {
      loadedFor = signature
      returnTo.value = undefined
      const first = listPos === '0' ? undefined : (parseId(listPos) ?? listPos)
      if (await leftPages.restore(placeOf())) void refresh()
      else if (first === undefined) await paged.reload({ discard: true, place: placeOf(), useStore: true })
      else await paged.reload({ first, discard: true })
    } else if (isBack) void refresh()
    // Behind an open entry there is nothing to bring into sight yet, and scrolling would force a layout within the tap.
    if (lastEntry && signature === loadedFor && !isCovered)
      returnTo.value = { anchor: paged.nearest(lastEntry) }
  }

  watch(
    [filters, () => selected.value === undefined, listStyle],
    () => void followAddress().catch(onLoadError),
    { immediate: true },
  )

  /**
   * Reloads from the first page: the pull, "Refresh" or a screen has asked for it. The entries stay until the new ones are
   * there; a failure shows in `failed`.
   */
  async function pullDownAction(): Promise<void> {
    loadedFor = signatureOf(filters.value)
    returnTo.value = undefined
    try {
      await Promise.all([
        address.write(without(address.latest(), ENTRY_POSITION_KEYS)),
        paged.reload({ place: placeOf() }),
      ])
      reloads.value++
    } catch {
      // The frame offers another try.
    }
  }

  /** Brings the list up to date, and leaves the member where they are. A failure shows in `failed`. */
  async function refresh(options?: { background: boolean }): Promise<void> {
    if (!paged.isLoaded.value) loadedFor = undefined
    await (paged.isLoaded.value ? paged.refresh(options) : followAddress()).catch(() => undefined)
  }

  whenOutdated((reason) => {
    const isNews = reason === 'news'
    // Behind an open entry it is read on the way back.
    if (loadedFor === undefined || (isNews && hasEntryAbove())) return
    void (reason === 'forced' ? pullDownAction() : refresh({ background: isNews }))
  })

  /** The list starts at a remembered page. */
  const entriesSkipped = computed(() => paged.start.value !== undefined)
  return { paged, entriesSkipped, returnTo, reloads, pullDownAction, refresh }
}
