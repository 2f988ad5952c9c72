/*
 * Decides which search the header offers, whether its field is open and what closing it does. The
 * search is derived from the header state on top and the current route, and the field shows once
 * it was opened, holds text or belongs to the results page.
 */
import { computed, ref, watch } from 'vue'
import { appHistory } from '@/core/navigation/appHistory'
import { routeParams } from '@/core/navigation/routeParams'
import { router } from '@/core/navigation/router'
import { routeExists } from '../screen/routeExists'
import { useBackStep } from '../screen/useBackStep'
import { pageHeader, type HeaderSearch } from './pageHeader'
import { SEARCH_PATH, searchRoute } from './scanRoute'

/** The header's search field: the screen's own search if it declares one, else the search through everything. */
export function useHeaderSearch() {
  const currentPath = computed(() => router.currentRoute.value.path)
  const isOnResults = computed(() => currentPath.value === SEARCH_PATH)
  const wasOpened = ref(false)

  const search = computed<(HeaderSearch & { isOwn?: boolean }) | undefined>(() => {
    const { search: own, action, back, buttons } = pageHeader.state
    // False switches the search off, while a missing one falls through to the search through
    // everything.
    if (own !== undefined) return own ? { ...own, isOwn: true } : undefined
    // Forms, details and chats need the room for their own title and buttons.
    const isCrowded = Boolean(action) || Boolean(back) || Boolean(buttons?.length)
    // The results page keeps its field however crowded the header is.
    if (!isOnResults.value && (isCrowded || !routeExists(SEARCH_PATH))) return undefined
    return {
      text: isOnResults.value ? (routeParams.get('q') ?? '') : '',
      submit: (text) => text && router.push(searchRoute(text)),
    }
  })

  const showSearch = computed(
    () => search.value !== undefined && (wasOpened.value || isOnResults.value || search.value.text !== ''),
  )

  function hideSearch(): void {
    wasOpened.value = false
    // There the text comes from the route, so closing means leaving the page; elsewhere the search
    // is cleared by submitting "".
    if (isOnResults.value) void appHistory.leave()
    else if (search.value?.text) search.value.submit('')
  }

  // Watches the path alone, so a new query on the same page does not close the field.
  watch(currentPath, () => (wasOpened.value = false))
  useBackStep(() => showSearch.value && !isOnResults.value, hideSearch)

  return { search, showSearch, wasOpened, hideSearch, openSearch: () => (wasOpened.value = true) }
}
