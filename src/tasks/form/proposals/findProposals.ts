/*
 * Asks the server for items at a location and tells how closely they fit. The tool or the type
 * decides which listing is asked. A search by category that finds nothing is repeated for the
 * location alone, and `mode` says which of the two had a result.
 */
import { ajax } from '@/core/http/ajax'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import type { TaskRecord } from '../../item/taskRecord'
import { entriesOf, type ListingAnswer } from '../../item/tasksApi'

export interface ProposalQuery {
  type: string
  tool?: TmToolRecord
  locationID?: number
  categoryID?: number
}

export interface Proposals {
  mode: 'fullMatch' | 'onlyLocation'
  items: TaskRecord[]
}

/** Where the items that follow a type are listed. */
export function listingOf({ type, tool }: ProposalQuery): string {
  if (tool) return `${tool.baseCtrl}.json`
  return type === 'REPAIR' ? 'tasks2/repairs.json' : 'guestRequest.json'
}

/** The open items at that place: those of the same type, or else all. */
export async function findProposals(query: ProposalQuery): Promise<Proposals | undefined> {
  const { type, tool, locationID, categoryID } = query
  if (!locationID) return undefined
  const answer = await ajax<ListingAnswer>(listingOf(query)).post({
    filter: 'all',
    locationID,
    showDone: '0',
    sort: 'createTimeDesc',
    categoryID,
    ...(tool?.categoryTreeKey && { [`${tool.categoryTreeKey}ID`]: categoryID }),
    ...(type === 'REPAIR' && { toDistribute: true }),
  })
  const items = entriesOf(answer) ?? []
  if (items.length) return { mode: categoryID ? 'fullMatch' : 'onlyLocation', items }
  // Runs at most once more: the repeated query has no category, so an empty answer then ends in
  // undefined.
  return categoryID ? findProposals({ ...query, categoryID: undefined }) : undefined
}
