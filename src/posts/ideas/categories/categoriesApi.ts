/*
 * Reads how many ideas each category holds and sends a member's category changes, passing both
 * answers through a shared check first.
 */
import { ajax } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused } from '@/core/http/answers'
import type { WireNumber } from '@/lib/wire'
import type { CategoryChanges } from './categoryChanges'

interface CountsAnswer {
  /** By category ID. */
  ideaCounts?: Record<string, WireNumber> | null
}

export const categoriesApi = {
  getIdeaCounts: (): Promise<Record<string, WireNumber>> =>
    ajax<CountsAnswer>('ideas/getIdeaCountsOfCategories')
      .get()
      .then((answer) => ensureHolds(answer, 'ideaCounts').ideaCounts ?? {}),

  // Renamed, deleted and new categories travel in one request.
  save: (changes: CategoryChanges) => ajax('ideas/saveCategories').post(changes).then(ensureNotRefused),
}
