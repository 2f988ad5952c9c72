import { ajax, cachedRead } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { toFlag, toList } from '@/lib/wire'
import { allUpToDate } from '@/shell/items/itemChanges'
import { applyPatch, signatureOf, type Filters } from '@/shell/list/filters/filters'
import { listRequest } from '@/shell/list/listRequest'
import type { ListRequest } from '@/shell/list/paging/usePagedList'
import { filtersListService } from '@/shell/list/vocabulary/filtersListService'
import type { TaskRecord } from '@/tasks/item/taskRecord'
import { entriesOf, type ListingAnswer } from '@/tasks/item/tasksApi'
import type { WireTask } from '@/tasks/item/wireTask'
import type { ListKind } from '@/tasks/list/listKind'
import { lazily } from '../../../statistic/contract/lazily'
import { endsNow, listFiltersOf } from './listFilters'
import type { ListSource } from './listSource'

const row = lazily(() => import('@/tasks/list/row/TaskRow.vue'))

/** As many as a module shows without a height of its own. */
const FEW = 5

const hasPassed = ({ deadline }: TaskRecord) => deadline > 0 && deadline * 1000 < Date.now()

const filtersOf = (config: Record<string, unknown>): Filters => applyPatch({}, listFiltersOf(config))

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
    const leadsOn: boolean = toFlag(page.showMore) && page.next !== first && wantedIn({ events }).length < FEW
    first = leadsOn ? page.next : undefined
  }
  return { events }
}

export const taskSource = ({ path, icon, emptyTitle, url, defaults, fixedQuery }: ListKind): ListSource => ({
  path,
  icon,
  emptyTitle,
  row,
  owners: () => filtersListService.getFiltersList(),
  filtersOf,
  read(config, name) {
    const filters = filtersOf(config)
    const request = listRequest({ url, defaults, query: (params) => ({ ...params, ...fixedQuery }) }, filters)
    const isWanted = endsNow(config) ? hasPassed : () => true
    const wantedIn = (answer: ListingAnswer) => (entriesOf(answer) ?? []).filter(isWanted)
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
})
