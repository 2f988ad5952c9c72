import { isSameText, type IsArrival } from '@/common/form/sendOnce'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { formatDate } from '@/lib/dates/format'
import type { TaskRecord } from '../../item/taskRecord'
import { entriesOf, type ListingAnswer } from '../../item/tasksApi'
import type { TaskFormRecord } from '../model/formRecord'
import { isTaskKind } from '../model/kindTable'
import { listingOf } from '../proposals/findProposals'

/** Tasks are listed by the day of their deadline. */
function periodOf({ deadline, deadlineOption }: TaskFormRecord) {
  if (!deadline || deadlineOption === 'none') return {}
  const day = formatDate(new Date(deadline * 1000), 'DD.MM.YYYY')
  return { periodStart: day, periodEnd: day }
}

/** Looks for the form's item among the newest that the member has made. One that is planned is not among those. */
export async function findItem(
  form: TaskFormRecord,
  tool: TmToolRecord | undefined,
  isArrival: IsArrival,
): Promise<TaskRecord | undefined> {
  const isTask = isTaskKind(form.type)
  const query = {
    filter: form.publishTime === 'datetime' ? 'unpublished' : 'byMe',
    showDone: '1',
    sort: 'createTimeDesc',
    ...(isTask && { showExpired: '1', ...periodOf(form) }),
  }
  const url = isTask ? 'tasks2/v3Listing.json' : listingOf({ type: form.type, tool })
  const items = entriesOf(ensureNotRefused(await ajax<ListingAnswer>(url).post(query)))
  return items?.find(
    (item) => isArrival(item) && item.zubID === form.zubID && isSameText(item.title, form.headline),
  )
}
