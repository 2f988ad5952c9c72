import { computed, proxyRefs, ref, toValue, watch } from 'vue'
import { showSetUpFailure } from '@/core/session/screenGuard'
import { userSettings } from '@/core/settings/userSettings'
import { t } from '@/i18n/lang'
import { toggled } from '@/lib/collections/toggled'
import { addressRules } from './filters/addressRules'
import { applyPatch, signatureOf, without, type FilterPatch, type Filters } from './filters/filters'
import { useListAddress } from './filters/useListAddress'
import { applyDefaultSavedFilters, useSavedFilters } from './filters/useSavedFilters'
import type { ListConfig } from './listConfig'
import type { ListPlace } from './listPlace'
import { listRequest } from './listRequest'
import { toSectionRuns } from './paging/sections'
import { useListLoading } from './paging/useListLoading'
import type { PageAnswer } from './paging/pages'
import { useOpenEntry } from './useOpenEntry'
import { useListStyle } from './vocabulary/useListStyle'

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
  const style = useListStyle(config.listStyle, config.savedFilters?.module)
  const sectionsHidden = ref<string[]>([])
  let defaultFilterID: number | undefined
  let openedWith: Filters = {}

  const keepsList = () =>
    Boolean(config.itemAlwaysInList || config.noSingleItem) || style.listStyle.value === 'split'

  const defaultSavedFilters = (opened: Filters) =>
    config.savedFilters && applyDefaultSavedFilters(config.savedFilters, opened, toValue(config.defaults))

  function usualFilters(): Filters | undefined {
    const params = defaultSavedFilters({})?.params ?? {}
    try {
      return filtersOf(tidy(params, params))
    } catch {
      return undefined
    }
  }

  function enter(opened: Filters): Filters {
    openedWith = opened
    const saved = defaultSavedFilters(opened)
    defaultFilterID = saved?.ID
    sectionsHidden.value = saved?.sectionsHidden ?? []
    const params = applyPatch(withoutOldSearch(saved?.params ?? opened), {
      singleItem: keepsList() ? null : 1,
    })
    try {
      return tidy(params, params)
    } catch (error) {
      // The address is outside input. The list goes on with its defaults.
      showSetUpFailure(error, t('Error on listFilterHandler!', 'mobileApp'))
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
  // Opening an entry changes the address but no filter, and must not draw the rows, the bar and the header anew.
  const filters = computed<Filters>((previous) => {
    const current = filtersOf(params.value)
    return previous && signatureOf(previous) === signatureOf(current) ? previous : current
  })
  const selected = computed(() => (ids.hasId(params.value) ? ids.extractId(params.value) : undefined))

  const place: ListPlace = {
    address,
    ids,
    itemKeys,
    filters,
    usualFilters,
    selected,
    listStyle: style.listStyle,
    keepsList,
  }

  const { paged, entriesSkipped, returnTo, reloads, pullDownAction, refresh } = useListLoading(config, place)
  const { items, answers, isLoaded, loading, failed, hasMore, isFromStore, isFromBackground } = paged
  const { showItem, filterItem, closeDetails } = useOpenEntry(config, place, paged.listPosOf)

  /** Resolves with false when the change was refused. */
  async function setFilters(patch: FilterPatch): Promise<boolean> {
    const current = address.latest()
    const next = change(current, patch)
    if (!next) return true
    if (selected.value && config.beforeCloseDetails?.('filter') === false) return false
    const asStep = ids.hasId(current) || config.historyKeys?.some((key) => next[key] !== current[key])
    return address.write(next, { asStep })
  }

  const sectionOf = (item: Item) => config.sections?.of(item, filters.value)
  // Where an entry belongs that an action has moved to another section, only the server knows.
  watch(
    () => items.value.filter((item) => sectionOf(item) !== sectionOf(paged.originalOf(item))).length,
    (misplaced, before) => misplaced > before && refresh(),
  )

  const defaults = computed(() => toValue(config.defaults) ?? {})
  const controls = proxyRefs({
    filters,
    defaults,
    setFilters,
    sectionsHidden,
    ...style,
  })
  const savedFilters = config.savedFilters && useSavedFilters(config.savedFilters, controls, defaultFilterID)
  const entered = signatureOf(params.value)
  // A member who has gone on by then keeps what is on show.
  if (savedFilters && !userSettings.isResolved)
    watch(
      () => userSettings.isResolved,
      () => signatureOf(params.value) === entered && savedFilters.applyDefaults(openedWith),
      { once: true },
    )

  return proxyRefs({
    filters,
    defaults,
    setFilters,
    /** The filter that holds the search text, if the list has a search. */
    searchKey: config.search && ('param' in config.search ? config.search.param : 'search'),
    savedFilters,
    ...style,
    /** The body of the list's request, for exports of what is shown. */
    getQuery: () => listRequest(config, params.value).query,

    items,
    answers,
    isLoaded,
    loading,
    failed,
    hasMore,
    isFromStore,
    isFromBackground,
    /** The list starts at a remembered page; `pullDownAction` brings the earlier ones back. */
    entriesSkipped,
    /** Reloads the list from its first page. */
    pullDownAction,
    /** Brings all that is shown up to date, and leaves the view where it is. */
    refresh: () => refresh(),
    outdatedKeys: paged.outdatedKeys,
    renew: paged.renew,
    /** Loads the next page. */
    pullUpAction: paged.loadMore,
    /** Goes on past the end of the list's period, `passedEnd`, as the address then says. */
    async goPast(passedEnd?: string): Promise<void> {
      if (await address.write(applyPatch(address.latest(), { passedEnd }))) await paged.extend()
    },
    passedEnd: computed(() => params.value.passedEnd),
    anchorOf: ids.anchorOf,
    returnTo,
    reloads,

    /** An entry that an action has changed keeps its place, and so its section, until the list is read anew. */
    sections: computed(() => toSectionRuns(items.value, (item) => sectionOf(paged.originalOf(item)))),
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
