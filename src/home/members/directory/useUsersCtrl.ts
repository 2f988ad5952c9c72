/*
 * Keeps the member directory in step with its address. Filters and searches are written to the
 * address; the query derived from it is watched, and a change clears the pages and loads the first
 * one again. Each request remembers the generation it started in, which is how late answers are
 * recognised. The list, its end and its sections are all computed from the pages.
 */
import { computed, onScopeDispose, proxyRefs, ref, shallowReactive, shallowRef, watch } from 'vue'
import type { UserRecord } from '@/core/members/records'
import { whenOutdated } from '@/core/http/whenOutdated'
import { POSITION_KEYS } from '@/core/navigation/listPosition'
import { debounce } from '@/lib/debounce'
import { applyPatch, without, type FilterPatch } from '@/shell/list/filters/filters'
import { useListAddress } from '@/shell/list/filters/useListAddress'
import { toSectionRuns } from '@/shell/list/paging/sections'
import { readDirectoryPage, type DirectoryPage, type NameTable } from './directoryApi'
import { DEFAULT_SORT, queryOf, sectionOf, SHORTEST_SEARCH, withFilters } from './directoryRules'

const SEARCH_PAUSE_MS = 300

/**
 * Object keys are strings, but members refer to IDs as numbers. Null entries are skipped, and
 * names from earlier pages stay.
 */
function addNames(names: Map<number, string>, table?: NameTable): void {
  for (const [ID, entry] of Object.entries(table ?? {})) if (entry) names.set(Number(ID), entry.name)
}

/** The member directory: its filters, which are in the address, and the pages that have arrived for them. */
export function useUsersCtrl() {
  const address = useListAddress({
    path: '/user',
    enter: (params) => params,
    follow: (params) => params,
    onRepeat: () => reload(),
  })
  const filters = computed(() => without(address.params.value, POSITION_KEYS))
  const query = computed(() => queryOf(filters.value))
  // Shallow, so a page must be replaced by a new array; changing one in place would not show.
  const pages = shallowRef<UserRecord[][]>([])
  const zubsInfo = shallowReactive(new Map<number, string>())
  const groupsInfo = shallowReactive(new Map<number, string>())
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const searchText = ref('')
  /** What was last searched for. More may have been typed since. */
  let searched = ''
  const isTooShort = () => {
    const { length } = searchText.value.trim()
    return length > 0 && length < SHORTEST_SEARCH
  }
  // Set by an actual search, so that the member is not told off while still typing the first
  // letters.
  const wasTooShort = ref(false)
  /** What was found before is no answer to the one or two letters that are left. */
  const isOutdated = computed(() => isTooShort() && Boolean(query.value.searchUser))
  const hideSections = shallowReactive(new Set<string>())
  /** Rises with every reload; answers to older requests are dropped. */
  let generation = 0
  // Also makes answers that arrive after the screen has gone count as outdated.
  onScopeDispose(() => generation++)

  // Pages can overlap when the list shifts between requests. A repeated ID keeps its first
  // position and takes the later record.
  const byID = (members: UserRecord[]) => new Map(members.map((member) => [member.ID, member]))
  const userListing = computed(() => [...byID(pages.value.flat()).values()])
  /** A page that brings nobody new is the end. */
  const hasMore = computed(() => userListing.value.length > byID(pages.value.slice(0, -1).flat()).size)

  async function loadPage(index = pages.value.length): Promise<void> {
    const own = generation
    // A function, because the result changes: for index 1 with one page it is true, and once
    // `take` has put the page in, the length is 2 and a further answer counts as an update.
    const isFirstAnswer = () => index === pages.value.length
    // Reading a page again that is already there shows no loading, and does not block `loadMore`.
    isLoading.value = isFirstAnswer()
    hasFailed.value = false

    function take(page: DirectoryPage): void {
      if (own !== generation) return
      if (isFirstAnswer()) isLoading.value = false
      addNames(zubsInfo, page.zubsInfo)
      addNames(groupsInfo, page.groupsInfo)
      // At an index equal to the length this appends; below it, it replaces the page.
      pages.value = pages.value.toSpliced(index, 1, page.members)
    }
    function fail(): void {
      // When a page that is already shown fails to update, it stays, without an error.
      if (own !== generation || !isFirstAnswer()) return
      isLoading.value = false
      hasFailed.value = true
    }
    await readDirectoryPage(query.value, index + 1)
      .each(take, fail)
      .catch(() => undefined)
  }

  function reload(): void {
    // Before `loadPage`, which takes the new number as its own.
    generation++
    const { search = '' } = filters.value
    // Overwrites the field when the address brings another search, as on the way back. After the
    // member's own search both are equal, and what they have typed since stays.
    if (search !== searched) searchText.value = searched = search
    wasTooShort.value = false
    pages.value = []
    void loadPage()
  }

  // Members hardly change: what was scrolled to stays.
  whenOutdated((reason) => (reason === 'forced' ? reload() : isLoading.value || loadPage(0)))

  const setFilters = (patch: FilterPatch) => address.write(withFilters(filters.value, patch))

  function search(): void {
    // Otherwise a pause still running would search a second time.
    searchSoon.cancel()
    wasTooShort.value = isTooShort()
    if (wasTooShort.value) return
    const text = searchText.value.trim()
    // Noted before the address changes, since the reload this causes compares against it.
    searched = text
    void setFilters({ search: text })
  }
  const searchSoon = debounce(
    () => searchText.value.trim().length >= SHORTEST_SEARCH && search(),
    SEARCH_PAUSE_MS,
  )
  function typeSearch(text: string): void {
    searchText.value = text
    searchSoon()
    // An emptied field does not count as too short and takes effect at once; the pause would
    // ignore it.
    if (!text) search()
  }

  // The query is a new object each time it is computed. Compared as text, it reloads when a value
  // has really changed; `immediate` loads the first page.
  watch(() => JSON.stringify(query.value), reload, { immediate: true })

  return proxyRefs({
    filters: computed(() => applyPatch({ sort: DEFAULT_SORT }, without(filters.value, ['search']))),
    defaults: { sort: DEFAULT_SORT },
    setFilters,
    searchText,
    isSearchTooShort: computed(() => wasTooShort.value || isOutdated.value),
    isOutdated,
    search,
    typeSearch,

    sections: computed(() =>
      toSectionRuns(userListing.value, (member) => sectionOf(member, query.value.sortBy)),
    ),
    hideSections,
    // `delete` returns true if the name was there, and then nothing is added.
    toggleSection: (name: string) => hideSections.delete(name) || hideSections.add(name),
    zubsInfo,
    groupsInfo,
    isLoading,
    hasFailed,
    hasMore,
    loadMore: () => (isLoading.value ? undefined : loadPage()),
  })
}
