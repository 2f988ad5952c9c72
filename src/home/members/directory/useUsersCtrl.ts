import { computed, proxyRefs, ref, shallowReactive, shallowRef } from 'vue'
import type { UserRecord } from '@/core/members/records'
import { applyPatch, type FilterPatch } from '@/shell/list/filters/filters'
import { toSectionRuns } from '@/shell/list/paging/sections'
import { useRefresh } from '@/shell/screen/useRefresh'
import { readDirectoryPage, type DirectoryQuery, type NameTable } from './directoryApi'
import { ALL_MEMBERS, sectionOf, withFilters, withSearch } from './directoryRules'

function addNames(names: Map<number, string>, table?: NameTable): void {
  for (const [ID, entry] of Object.entries(table ?? {})) if (entry) names.set(Number(ID), entry.name)
}

/** The member directory: its filters, and the pages that have arrived for them. */
export function useUsersCtrl() {
  const query = shallowRef(ALL_MEMBERS)
  const pages = shallowRef<UserRecord[][]>([])
  const zubsInfo = shallowReactive(new Map<number, string>())
  const groupsInfo = shallowReactive(new Map<number, string>())
  const isLoading = ref(false)
  const hasFailed = ref(false)
  const searchText = ref('')
  const isSearchTooShort = ref(false)
  const hideSections = shallowReactive(new Set<string>())
  let latest = 0

  const userListing = computed(() => pages.value.flat())
  /** A page that brings nobody new is the end. */
  const hasMore = computed(() => Boolean(pages.value.at(-1)?.length))

  async function loadPage(): Promise<void> {
    const own = ++latest
    isLoading.value = true
    hasFailed.value = false
    const page = await readDirectoryPage(query.value, pages.value.length + 1).catch(() => undefined)
    if (own !== latest) return
    isLoading.value = false
    hasFailed.value = !page
    if (!page) return
    addNames(zubsInfo, page.zubsInfo)
    addNames(groupsInfo, page.groupsInfo)
    const known = new Set(userListing.value.map(({ ID }) => ID))
    pages.value = [...pages.value, page.members.filter(({ ID }) => !known.has(ID))]
  }

  function show(next: DirectoryQuery): void {
    query.value = next
    searchText.value = next.searchUser ?? ''
    isSearchTooShort.value = false
    pages.value = []
    void loadPage()
  }

  function search(): void {
    const next = withSearch(query.value, searchText.value.trim())
    if (next) show(next)
    else isSearchTooShort.value = true
  }

  void loadPage()
  useRefresh(() => show(query.value))

  return proxyRefs({
    filters: computed(() =>
      applyPatch({}, { sort: query.value.sortBy, zubID: query.value.zubID, groupID: query.value.groupID }),
    ),
    defaults: { sort: ALL_MEMBERS.sortBy },
    setFilters: (patch: FilterPatch) => show(withFilters(query.value, patch)),
    searchText,
    isSearchTooShort,
    search,

    sections: computed(() =>
      toSectionRuns(userListing.value, (member) => sectionOf(member, query.value.sortBy)),
    ),
    hideSections,
    toggleSection: (name: string) => hideSections.delete(name) || hideSections.add(name),
    zubsInfo,
    groupsInfo,
    isLoading,
    hasFailed,
    hasMore,
    loadMore: () => (isLoading.value ? undefined : loadPage()),
  })
}
