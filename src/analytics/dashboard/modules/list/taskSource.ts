import { ajax } from '@/core/http/ajax'
import { ensureHolds } from '@/core/http/answers'
import { allUpToDate } from '@/shell/items/itemChanges'
import { applyPatch, signatureOf } from '@/shell/list/filters/filters'
import { listRequest } from '@/shell/list/listRequest'
import { filtersListService } from '@/shell/list/vocabulary/filtersListService'
import { entriesOf, type ListingAnswer } from '@/tasks/item/tasksApi'
import type { ListKind } from '@/tasks/list/listKind'
import { lazily } from '../../../statistic/contract/lazily'
import { listFiltersOf } from './listFilters'
import type { ListSource } from './listSource'

const row = lazily(() => import('@/tasks/list/row/TaskRow.vue'))

export const taskSource = ({ path, icon, emptyTitle, url, defaults, fixedQuery }: ListKind): ListSource => ({
  path,
  icon,
  emptyTitle,
  row,
  owners: () => filtersListService.getFiltersList(),
  filtersOf: (config) => applyPatch({}, listFiltersOf(config)),
  read(filters, name) {
    const request = listRequest({ url, defaults, query: (params) => ({ ...params, ...fixedQuery }) }, filters)
    const place = { name, of: path + signatureOf(filters) }
    const answers = ajax<ListingAnswer>(request.url, { place }).postc({ ...request.query, first: 0 })
    return answers.map((answer) => {
      const entries = entriesOf(ensureHolds(answer, 'events', 'results')) ?? []
      return allUpToDate(entries, answers.askedAt()).map((item) => ({
        key: `${item.taskID}/${item.dayID}`,
        address: `${path}/detail/${item.taskID}/${item.dayID}`,
        props: { item },
      }))
    })
  },
})
