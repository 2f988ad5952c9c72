import type { ReadNewest } from '@/common/form/sendOnce'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { formatDate } from '@/lib/dates/format'
import { toFlag, toNumber } from '@/lib/wire'
import { itemPlace } from '../../item/itemPlace'
import type { TaskKey, TaskRecord } from '../../item/taskRecord'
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

/** Reads a page of the items among which the form's one is listed. */
function itemsBeside(
  form: TaskFormRecord,
  tool: TmToolRecord | undefined,
  filter: 'all' | 'byMe' | 'unpublished',
) {
  const isTask = isTaskKind(form.type)
  const url = isTask ? 'tasks2/v3Listing.json' : listingOf({ type: form.type, tool })
  const period = isTask && { showExpired: '1', ...periodOf(form) }
  const query = { filter, showDone: '1', sort: 'createTimeDesc', ...period }
  return async (first?: number) => {
    const answer = ensureNotRefused(await ajax<ListingAnswer>(url).post({ ...query, first }))
    const next = toFlag(answer.showMore ?? true) ? toNumber(answer.next) : 0
    return { items: entriesOf(answer) ?? [], next }
  }
}

/** Finds an item on the day that the form gives it now. Without one it is a to-do. */
export function finderOf(form: TaskFormRecord, tool: TmToolRecord | undefined) {
  const read = itemsBeside(form, tool, 'all')
  const hasDay = form.deadlineOption !== 'none'

  async function find(taskID: number, first?: number): Promise<TaskKey | undefined> {
    if (!hasDay) return { taskID, dayID: 0 }
    const { items, next } = await read(first)
    return (
      items.find((item) => item.taskID === taskID) ?? (next > (first ?? 0) ? find(taskID, next) : undefined)
    )
  }
  return find
}

/** Those that the member has made. One that is planned is not among the others until it has come out. */
export function newestItems<Saved>(
  form: TaskFormRecord,
  tool: TmToolRecord | undefined,
  toSaved: (event: TaskRecord) => Saved,
): ReadNewest<Saved> {
  const mine = itemsBeside(form, tool, 'byMe')
  const lists = form.publishTime === 'datetime' ? [mine, itemsBeside(form, tool, 'unpublished')] : [mine]
  return async () =>
    (await Promise.all(lists.map((read) => read())))
      .flatMap(({ items }) => items)
      .map((item) => ({
        ID: item.taskID,
        title: item.title,
        place: itemPlace(item),
        time: item.createTime,
        saved: toSaved(item),
      }))
}
