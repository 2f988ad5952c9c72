import type { ReadNewest } from '@/common/form/sendOnce'
import { daysAheadAt } from '@/core/dates/homeTimezone'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { plusDays } from '@/lib/dates/calendar'
import { formatDate } from '@/lib/dates/format'
import { toFlag, toNumber } from '@/lib/wire'
import { itemPlace } from '../../item/itemPlace'
import type { TaskKey, TaskRecord } from '../../item/taskRecord'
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

/** Reads the items among which the form's one is listed, page by page. Tasks are listed by the day of their deadline. */
function itemsBeside(
  { type, zubID, deadline, deadlineOption }: TaskFormRecord,
  tool: TmToolRecord | undefined,
) {
  const isTask = isTaskKind(type)
  const url = isTask ? 'tasks2/v3Listing.json' : listingOf({ type, tool })
  const hasDay = deadline && deadlineOption !== 'none'
  const period = isTask && { showExpired: '1', ...(hasDay && periodOf(zubID, deadline)) }
  return async (filter: string, first?: number) => {
    const query = { filter, showDone: '1', sort: 'createTimeDesc', ...period, first }
    const answer = ensureNotRefused(await ajax<ListingAnswer>(url).post(query))
    const next = toFlag(answer.showMore ?? true) ? toNumber(answer.next) : 0
    return { items: entriesOf(answer) ?? [], next }
  }
}

/** Finds an item on the day that the form gives it now. Without one it is a to-do. */
export function finderOf(form: TaskFormRecord, tool: TmToolRecord | undefined) {
  const read = itemsBeside(form, tool)
  const hasDay = form.deadlineOption !== 'none'

  async function find(taskID: number, first = 0): Promise<TaskKey | undefined> {
    if (!hasDay) return { taskID, dayID: 0 }
    const { items, next } = await read('all', first || undefined)
    return items.find((item) => item.taskID === taskID) ?? (next > first ? find(taskID, next) : undefined)
  }
  return find
}

/** Those that the member has made. One that is planned is not among the others until it has come out. */
export function newestItems<Saved>(
  form: TaskFormRecord,
  tool: TmToolRecord | undefined,
  toSaved: (event: TaskRecord) => Saved,
): ReadNewest<Saved> {
  const read = itemsBeside(form, tool)
  const filters = form.publishTime === 'datetime' ? ['byMe', 'unpublished'] : ['byMe']
  return async () =>
    (await Promise.all(filters.map((filter) => read(filter))))
      .flatMap(({ items }) => items)
      .map((item) => ({
        ID: item.taskID,
        title: item.title,
        place: itemPlace(item),
        time: item.createTime,
        saved: toSaved(item),
      }))
}
