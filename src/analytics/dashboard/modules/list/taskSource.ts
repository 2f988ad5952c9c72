/*
 * Builds the dashboard source for one kind of task list. A module's configuration becomes filters,
 * the filters become a request, and readEnough follows the pages until they hold enough wanted
 * entries. The kept answer holds all events that were read; wantedIn sifts them once while paging
 * and again when an answer is turned into rows. The section is applied here and not sent, so
 * filtersOf, the query and wantedIn have to agree on it.
 */
import { ajax, cachedRead } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { toFlag, toList } from '@/lib/wire'
import { allUpToDate } from '@/shell/items/itemChanges'
import { applyPatch, signatureOf, without, type Filters } from '@/shell/list/filters/filters'
import { listRequest } from '@/shell/list/listRequest'
import type { ListRequest } from '@/shell/list/paging/pageReader'
import { filtersListService } from '@/shell/list/vocabulary/filtersListService'
import type { TaskRecord } from '@/tasks/item/taskRecord'
import { entriesOf, type ListingAnswer } from '@/tasks/item/tasksApi'
import type { WireTask } from '@/tasks/item/wireTask'
import type { ListKind } from '@/tasks/list/listKind'
import { isAskedFor, OVERDUE } from '@/tasks/list/sections'
import { lazily } from '../../../statistic/contract/lazily'
import { endsNow, listFiltersOf } from './listFilters'
import type { ListSource } from './listSource'

const row = lazily(() => import('@/tasks/list/row/TaskRow.vue'))

/** As many as a module shows without a height of its own. */
const FEW = 5

/** The listing's pages, until they have held a few entries that are wanted. */
async function readEnough(
  { url, query }: ListRequest,
  wantedIn: (answer: ListingAnswer) => TaskRecord[],
): Promise<ListingAnswer> {
  const events: WireTask[] = []
  let first: ListingAnswer['next'] = 0
  while (first != null) {
    const page: ListingAnswer = await ajax<ListingAnswer>(url).post({ ...query, first })
    events.push(...toList(ensureHolds(page, 'events', 'results').events ?? page.results))
    // Wanted entries are counted over all pages so far: 3 on the first and 2 on the second make 5,
    // and the reading stops. A next that equals the page just asked for also ends it, since the
    // loop would otherwise repeat one request forever. If more is announced but next is missing,
    // first becomes undefined and the loop ends as well.
    const leadsOn: boolean = toFlag(page.showMore) && page.next !== first && wantedIn({ events }).length < FEW
    first = leadsOn ? page.next : undefined
  }
  return { events }
}

export function taskSource(kind: ListKind): ListSource {
  const { path, icon, emptyTitle, url, defaults, fixedQuery, sections } = kind
  const filtersOf = (config: Record<string, unknown>): Filters =>
    applyPatch(
      {},
      { ...listFiltersOf(config), section: kind.isByDeadline && endsNow(config) ? OVERDUE : undefined },
    )
  return {
    path,
    icon,
    emptyTitle,
    row,
    owners: () => filtersListService.getFiltersList(),
    filtersOf,
    read(config, name) {
      const filters = filtersOf(config)
      // The fixed query is spread last, so its values win over a module's filters of the same
      // name.
      const query = (params: Filters) => ({ ...without(params, ['section']), ...fixedQuery })
      const request = listRequest({ url, defaults, query }, filters)
      const wantedIn = (answer: ListingAnswer) =>
        (entriesOf(answer) ?? []).filter((item) => isAskedFor(sections.of(item, filters), filters))
      const place = { name, of: path + signatureOf(filters) }
      const answers = cachedRead(place, () => readEnough(request, wantedIn))
      return answers.map((answer) =>
        allUpToDate(wantedIn(answer), answers.askedAt()).map((item) => ({
          key: `${item.taskID}/${item.dayID}`,
          address: `${path}/detail/${item.taskID}/${item.dayID}`,
          props: { item },
        })),
      )
    },
  }
}
