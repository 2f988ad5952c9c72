/*
 * Decides where a list's first page comes from: the full-text search or the listing's own address.
 */
import { toValue } from 'vue'
import { applyPatch, type Filters } from './filters/filters'
import { withDates } from './filters/period'
import type { ListConfig } from './listConfig'
import type { ListRequest } from './paging/pageReader'

type RequestConfig = Pick<ListConfig<never, never>, 'url' | 'query' | 'defaults' | 'search' | 'periodForm'>

/** The request for the first page of the list that these address parameters name. */
export function listRequest(
  { url, query, defaults = {}, search, periodForm }: RequestConfig,
  params: Filters,
): ListRequest {
  // An empty search text, or a search that is a mere filter with `param`, goes on to the listing
  // below.
  if (search && 'type' in search && params.search) {
    return { url: 'sphinxSearch.json', query: { q: params.search, ...search } }
  }
  // Parameters win over defaults, and `url` and `query` both see the merged result.
  const all = applyPatch(toValue(defaults), withDates(params, periodForm))
  return { url: typeof url === 'string' ? url : url(all), query: query ? query(all) : all }
}
