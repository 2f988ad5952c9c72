/*
 * Offers the listings over HTTP and gives searches an answer of the same form. The path or the
 * search type decides the kinds, `listTasks` or `searchTasks` picks and sorts the items, and
 * `pageOf` cuts out one page. Only the entries of that page go through `toEntry`, and the other
 * paging fields are spread into the answer.
 */
import type { Api, Call } from '../api'
import { pageOf } from '../paging'
import { badRequest } from '../refusals'
import type { Demo } from '../state'
import { listTasks, searchTasks } from './listing'
import { TASK_KINDS } from './task'
import { toEntry } from './wire'

const LISTINGS = {
  'tasks2/v3Listing.json': TASK_KINDS,
  'tasks2.json': TASK_KINDS,
  'tasks2/v3RepairsListing.json': ['REPAIR'],
  'tasks2/repairs.json': ['REPAIR'],
  'guestRequest/v3Listing.json': ['GUEST'],
  'guestRequest.json': ['GUEST'],
  'tmTool1.json': ['TOOL1'],
}

/** By search type. */
const SEARCHED: Partial<Record<number, string[]>> = {
  9: TASK_KINDS,
  10: ['REPAIR'],
  12: ['GUEST'],
  14: ['TOOL1'],
}

/** The answer to a search whose results are to look like a listing's entries. */
export function searchListing(demo: Demo, { body, userID }: Call) {
  // A type without an entry in the table is refused before any searching.
  const kinds = SEARCHED[body.number('type')] ?? badRequest('no listing has this search type')
  const { entries, ...paging } = pageOf(searchTasks(demo, userID, kinds, body.text('q')), body)
  return { success: true, results: entries.map((task) => toEntry(demo, task, userID)), ...paging }
}

export function listingRoutes(api: Api): void {
  const { demo } = api
  for (const [path, kinds] of Object.entries(LISTINGS)) {
    api.post(path, ({ body, userID }) => {
      // The same body supplies both the filters and the paging fields.
      const { entries, ...paging } = pageOf(listTasks(demo, userID, kinds, body), body)
      return { success: true, events: entries.map((task) => toEntry(demo, task, userID)), ...paging }
    })
  }
}
