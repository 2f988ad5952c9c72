import type { Api } from '../api'
import { searchListing } from '../tasks/listingRoutes'

export function searchRoutes(api: Api): void {
  api.post('sphinxSearch.json', (call) => searchListing(api.demo, call))
}
