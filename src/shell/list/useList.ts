import { computed, proxyRefs, ref, shallowRef, watch } from 'vue'
import { appHistory } from '@/core/navigation/appHistory'
import { showSetUpFailure } from '@/core/session/screenGuard'
import { toggled } from '@/lib/collections/toggled'
import { rootBus } from '@/lib/rootBus'
import { isRecord, parseId } from '@/lib/wire'
import { addressRules, POSITION_KEYS } from './filters/addressRules'
import { applyPatch, signatureOf, without, type FilterPatch, type Filters } from './filters/filters'
import { useListAddress } from './filters/useListAddress'
import { applyDefaultSavedFilter, useSavedFilters } from './filters/useSavedFilters'
import type { CloseReason, ListConfig } from './listConfig'
import { listRequest } from './listRequest'
import { showLoadError } from './paging/showLoadError'
import { toSectionRuns } from './paging/sections'
import { usePagedList, type PageAnswer } from './paging/usePagedList'
import { useListStyle } from './vocabulary/useListStyle'

declare module '@/lib/rootBus' {
  interface AppEvents {
    /** An item was changed or loaded anew; it carries at least its key fields. */
    itemUpdated: [item: object]
    itemRemoved: [item: object]
  }
}

export type ListController<Item extends object, Answer extends PageAnswer = PageAnswer> = ReturnType<
  typeof useList<Item, Answer>
>

/**
 * The controller of a list screen, to be handed to `ListScreen`. The address is its state: filters, the entry
 * shown in place and the position to return to are all route parameters, and the list follows them.
 * Its fields are reactive, so read them from the controller instead of destructuring it.
 */
export function useList<Item extends object, Answer extends PageAnswer>(config: ListConfig<Item, Answer>) {
  const { ids, itemKeys, filtersOf, tidy, change, withoutOldSearch } = addressRules(config)
  const style = useListStyle(config.listStyle)
  const sectionsHidden = ref<string[]>([])
  const entriesSkipped = ref(false)
  /** A request to the view to bring this entry into sight. */
  const returnTo = shallowRef<{ anchor: string }>()
  /** Counts the reloads from the first page that went through. */
  const reloads = ref(0)
  let defaultFilterID: number | undefined

  const keepsList = () => config.itemAlwaysInList || config.noSingleItem || style.listStyle.value === 'split'

  function enter(opened: Filters): Filters {
    const saved = config.savedFilters && applyDefaultSavedFilter(config.savedFilters, opened)
    defaultFilterID = saved?.ID
    sectionsHidden.value = saved?.sectionsHidden ?? []
    const params = applyPatch(withoutOldSearch(saved?.params ?? opened), {
      singleItem: keepsList() ? null : 1,
    })
    try {
      return tidy(params, params)
    } catch (error) {
      // The address is outside input. The list goes on with its defaults.
      showSetUpFailure(error, 'Error on listFilterHandler!')
      return {}
    }
  }

  const address = useListAddress({
    path: config.path,
    enter,
    // The menu's link to the list first closes an open entry, and only then drops the filters.
    follow: (asked, previous) =>
      !Object.keys(asked).length && ids.hasId(previous) ? without(previous, itemKeys) : tidy(asked, previous),
    onRepeat: () => void pullDownAction(),
  })
  const { params } = address
  const filters = computed(() => filtersOf(params.value))
  const selected = computed(() => (ids.hasId(params.value) ? ids.extractId(params.value) : undefined))

  const paged = usePagedList<Item, Answer>({
    request: () => listRequest(config, address.latest()),
    entries: config.entries,
    keyOf: ids.anchorOf,
    onSuccess: config.onSuccess,
  })

  let loadedFor: string | undefined

  /** Loads the list that the address names, unless it is there already or only one entry is asked for. */
  async function followAddress(): Promise<void> {
    if (selected.value && !keepsList()) return
    const { listPos, lastEntry } = params.value
    const signature = signatureOf(filters.value)
    if (signature !== loadedFor) {
      loadedFor = signature
      returnTo.value = undefined
      entriesSkipped.value = Boolean(listPos) && listPos !== '0'
      const first = entriesSkipped.value ? (parseId(listPos) ?? listPos) : undefined
      await paged.reload({ first, discard: true, useStore: config.useStore })
    }
    if (lastEntry && signature === loadedFor) returnTo.value = { anchor: lastEntry }
  }

  watch(
    [() => signatureOf(filters.value), () => selected.value === undefined, style.listStyle],
    () => void followAddress().catch(config.onLoadError ?? showLoadError),
    { immediate: true },
  )

  /** Reloads from the first page. The entries stay until the new ones are there; a failure shows in `failed`. */
  async function pullDownAction(): Promise<void> {
    loadedFor = signatureOf(filters.value)
    returnTo.value = undefined
    try {
      await Promise.all([address.write(without(address.latest(), POSITION_KEYS)), paged.reload()])
      entriesSkipped.value = false
      reloads.value++
    } catch {
      // The frame offers another try.
    }
  }

  /** Resolves with false when the change was refused. */
  async function setFilters(patch: FilterPatch): Promise<boolean> {
    const current = address.latest()
    const next = change(current, patch)
    if (!next) return true
    if (selected.value && config.beforeCloseDetails?.('filter') === false) return false
    const asStep = ids.hasId(current) || config.historyKeys?.some((key) => next[key] !== current[key])
    return address.write(next, { asStep })
  }

  function rememberPosition(item: Item): Promise<boolean> {
    const lastEntry = ids.anchorOf(item)
    return address.write(applyPatch(address.latest(), { listPos: paged.listPosOf(lastEntry), lastEntry }))
  }

  /** Shows the entry in place. */
  async function filterItem(item: Item): Promise<void> {
    if (!(await rememberPosition(item))) return
    await address.write(applyPatch(address.latest(), ids.extractId(item)), { asStep: true })
  }

  /** Opens the entry so that a step back returns to it. */
  async function showItem(item: Item): Promise<void> {
    if (!config.open || style.listStyle.value === 'split') await filterItem(item)
    else if (await rememberPosition(item)) await config.open(item)
  }

  async function closeDetails(reason: CloseReason = 'close'): Promise<void> {
    if (!selected.value || config.beforeCloseDetails?.(reason) === false) return
    if (reason === 'titleClick' && appHistory.get(-2)?.startsWith('/search')) await appHistory.goBack()
    else await address.write(without(address.latest(), itemKeys))
  }

  rootBus.on('resumeApp', () => {
    if (config.reloadOnResume !== false && loadedFor !== undefined) void pullDownAction()
  })
  rootBus.on('itemUpdated', (update) => {
    const entry = ids.sameId(update, selected.value) && paged.find(ids.anchorOf(update))
    if (entry && isRecord(update)) paged.replace(ids.anchorOf(entry), { ...entry, ...update })
  })
  rootBus.on('itemRemoved', (item) => {
    if (!ids.hasId(item)) return
    paged.remove(ids.anchorOf(item))
    if (ids.sameId(item, selected.value)) void address.write(without(address.latest(), itemKeys))
  })

  const controls = proxyRefs({
    filters,
    defaults: config.defaults ?? {},
    setFilters,
    sectionsHidden,
    ...style,
  })
  const { items, answers, isLoaded, loading, failed, hasMore } = paged

  return proxyRefs({
    filters,
    defaults: controls.defaults,
    setFilters,
    /** The filter that holds the search text, if the list has a search. */
    searchKey: config.search && ('param' in config.search ? config.search.param : 'search'),
    savedFilters: config.savedFilters && useSavedFilters(config.savedFilters, controls, defaultFilterID),
    ...style,
    /** The body of the list's request, for exports of what is shown. */
    getQuery: () => listRequest(config, params.value).query,

    items,
    answers,
    isLoaded,
    loading,
    failed,
    hasMore,
    /** The list starts at a remembered page; `pullDownAction` brings the earlier ones back. */
    entriesSkipped,
    pullDownAction,
    pullUpAction: paged.loadMore,
    extend: paged.extend,
    /** Puts the server's new version of an entry in its place, after an action in its row. */
    replaceItem: (entry: Item, replacement: Item) => paged.replace(ids.anchorOf(entry), replacement),
    anchorOf: ids.anchorOf,
    returnTo,
    reloads,

    sections: computed(() => toSectionRuns(items.value, (item) => config.sections?.of(item, filters.value))),
    sectionLabel: (name: string) => config.sections?.label(name) ?? name,
    sectionsHidden,
    toggleSection(name: string): void {
      sectionsHidden.value = toggled(sectionsHidden.value, name)
    },

    /** The key fields of the entry that the address names. */
    selected,
    /** The same, if it is to be shown in place. */
    shownItem: computed(() => (config.noSingleItem ? undefined : selected.value)),
    showItem,
    filterItem,
    closeDetails,
  })
}
