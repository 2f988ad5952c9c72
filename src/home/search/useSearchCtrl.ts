/*
 * Connects the search page to the shared list: it queries the server, converts each hit with
 * toResult and exposes the filters, sorts and types for the page. The list's filters are the
 * single source of state, so the query and the chosen type are read from them and written back to
 * them.
 */
import { computed, proxyRefs } from 'vue'
import { user } from '@/core/session/user'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { readEach } from '@/lib/wire'
import { SEARCH_PATH } from '@/shell/header/scanRoute'
import { idOf } from '@/shell/items/itemRef'
import { openActivity } from '@/shell/items/openActivity'
import type { BarConfig } from '@/shell/list/bar/barConfig'
import { useList } from '@/shell/list/useList'
import { useScreen } from '@/shell/screen/useScreen'
import { toResult, type SearchAnswer, type SearchResult } from './searchResult'
import { searchTypes } from './searchTypes'

export function useSearchCtrl() {
  // Rows are identified by resultKey rather than ID, because a news item and a member can both
  // have ID 3.
  const list = useList<SearchResult, SearchAnswer>({
    path: SEARCH_PATH,
    url: 'sphinxSearch.json',
    idKeys: ['resultKey'],
    defaults: { sort: 'relevance' },
    // An answer without results gives undefined rather than an empty list.
    entries: ({ results }) => results && readEach(results, toResult),
    // A task is addressed by its taskID and dayID, other hits by type and ID. The type is renamed
    // because the item reference calls it itemType.
    itemOf: ({ type: itemType, taskID, dayID, ...hit }) =>
      taskID ? { taskID, dayID } : { itemType, ID: idOf(hit) },
    noSingleItem: true,
    open: (result) => openActivity(result, { keepListPosition: true }),
    savedFilters: { module: 'search', except: ['q'] },
  })

  // Falls back to an empty text before a word has been searched.
  const q = computed(() => list.filters.q ?? '')
  // Passed as a function so that title and search field follow the query. Submitting an empty text
  // does nothing, and the old search stays.
  useScreen(() => ({
    title: t('Search', 'header'),
    subTitle: `"${q.value}"`,
    back: true,
    // A new word keeps the filters.
    search: { text: q.value, submit: (text) => text && list.setFilters({ q: text }) },
  }))

  return proxyRefs({
    list,
    q,
    type: computed({
      get: () => list.filters.type ?? '',
      // The All option has an empty value, which is turned into undefined so that the filter is
      // unset rather than sent as an empty type.
      set: (type) => void list.setFilters({ type: type || undefined }),
    }),
    types: computed(() => [
      { value: '', label: t('All', 'user') },
      ...searchTypes(user.getModules(), Object.values(zubs.getTmTools()), zubGlobals.zub?.wording),
    ]),
    bar: computed((): BarConfig => ({
      filters: [
        zubs.size() > 1 && {
          kind: 'choice',
          key: 'zubID',
          label: t('Network', 'user'),
          options: [
            { label: t('All', 'user') },
            ...user.getSortedZubs().map(({ ID, name }) => ({ label: name, value: String(ID) })),
          ],
        },
        { kind: 'period', label: t('Custom timespan', 'search') },
      ],
      sorts: [
        { value: 'relevance', label: t('sort_relevance', 'search') },
        { value: 'time', label: t('sort_lastAction', 'search') },
      ],
    })),
  })
}
