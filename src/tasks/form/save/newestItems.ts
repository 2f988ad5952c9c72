import type { ReadNewest } from '@/common/form/sendOnce'
import { daysAheadAt } from '@/core/dates/homeTimezone'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { plusDays } from '@/lib/dates/calendar'
import { formatDate } from '@/lib/dates/format'
import { itemPlace } from '../../item/itemPlace'
import type { TaskRecord } from '../../item/taskRecord'
import { entriesOf, type ListingAnswer } from '../../item/tasksApi'
import type { TaskFormRecord } from '../model/formRecord'
import { isTaskKind } from '../model/kindTable'
import { listingOf } from '../proposals/findProposals'

/** The day of a deadline, here and at the hotel: another time zone may have another date. */
function periodOf(zubID: number, deadline: number) {
  const daysAhead = daysAheadAt(zubID, deadline)
  const dayAt = (days: number) => formatDate(plusDays(new Date(deadline * 1000), days), 'DD.MM.YYYY')
  return { periodStart: dayAt(Math.min(daysAhead, 0)), periodEnd: dayAt(Math.max(daysAhead, 0)) }
}

/** Those that the member has made. One that is planned is not among the others until it has come out. */
export function newestItems<Saved>(
  { type, zubID, deadline, deadlineOption, publishTime }: TaskFormRecord,
  tool: TmToolRecord | undefined,
  toSaved: (event: TaskRecord) => Saved,
): ReadNewest<Saved> {
  const isTask = isTaskKind(type)
  const url = isTask ? 'tasks2/v3Listing.json' : listingOf({ type, tool })
  const hasDay = deadline && deadlineOption !== 'none'
  const period = isTask && { showExpired: '1', ...(hasDay && periodOf(zubID, deadline)) }
  const filters = publishTime === 'datetime' ? ['byMe', 'unpublished'] : ['byMe']

  async function read(filter: string): Promise<TaskRecord[]> {
    const query = { filter, showDone: '1', sort: 'createTimeDesc', ...period }
    return entriesOf(ensureNotRefused(await ajax<ListingAnswer>(url).post(query))) ?? []
  }
  return async () =>
    (await Promise.all(filters.map(read))).flat().map((item) => ({
      ID: item.taskID,
      title: item.title,
      place: itemPlace(item),
      time: item.createTime,
      saved: toSaved(item),
    }))
}
