import type { NewEntry } from '@/common/sending/newEntry'
import { isChanged, readMoved } from '@/common/sending/movedItems'
import { daysAheadAt } from '@/core/dates/hotelClock'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { unlessRefused } from '@/core/http/refusals'
import type { TmToolRecord } from '@/core/zubs/tmTools'
import { plusDays } from '@/lib/dates/calendar'
import { formatDate } from '@/lib/dates/format'
import { readBack } from '@/shell/list/paging/readBack'
import { isUser } from '@/shell/members/memberFacts'
import { isListedAs, textOnOneLine } from '@/ui/markup/inert'
import { itemPlace } from '../../item/itemPlace'
import type { TaskRecord } from '../../item/taskRecord'
import { entriesOf, tasksApi, type ListingAnswer } from '../../item/tasksApi'
import { freeTextOf, lastNodeID } from '../model/entries'
import type { TaskFormRecord } from '../model/formRecord'
import { isTaskKind } from '../model/kindTable'
import { listingOf } from '../proposals/findProposals'

/** The day of a deadline, here and at the hotel: another time zone may have another date. */
function periodOf(zubID: number, deadline: number) {
  const daysAhead = daysAheadAt(zubID, deadline)
  const dayAt = (days: number) => formatDate(plusDays(new Date(deadline * 1000), days), 'DD.MM.YYYY')
  return { periodStart: dayAt(Math.min(daysAhead, 0)), periodEnd: dayAt(Math.max(daysAhead, 0)) }
}

/** Whether an item has the words and the place that a form has sent. */
export const isAsSaid = (
  { title, text, locationID, locExtra }: Pick<TaskRecord, 'title' | 'text' | 'locationID' | 'locExtra'>,
  { headline, body, location }: TaskFormRecord,
): boolean =>
  title.trim() === headline.trim() &&
  isListedAs(body, text) &&
  locationID === (lastNodeID(location) ?? 0) &&
  locExtra === freeTextOf(location)

/** The text and what stands in the fields of a tool, such as the guest's name. */
const wordsOf = ({ text, additionalFields = {} }: TaskRecord) =>
  [...Object.values(additionalFields), text]
    .filter((value) => typeof value === 'string')
    .map(textOnOneLine)
    .filter(Boolean)
    .join(', ')

/** Those that the member has made. One that is planned is not among the others until it has come out. */
export function newestItems<Saved>(
  tool: TmToolRecord | undefined,
  toSaved: (event: TaskRecord) => Saved,
): NewEntry<Saved, TaskFormRecord> {
  async function read(said: TaskFormRecord, filter: string, newestID?: number): Promise<TaskRecord[]> {
    const isTask = isTaskKind(said.type)
    const url = isTask ? 'tasks2/v3Listing.json' : listingOf({ type: said.type, tool })
    const { zubID, deadline } = said
    const hasDay = deadline && said.deadlineOption !== 'none'
    const period = isTask && { showExpired: '1', ...(hasDay && periodOf(zubID, deadline)) }
    const query = { filter, showDone: '1', sort: 'createTimeDesc', ...period }
    return readBack(
      async (first) => ensureNotRefused(await ajax<ListingAnswer>(url).post({ ...query, first })),
      (answer) => entriesOf(answer) ?? [],
      ({ taskID }) => taskID,
      newestID,
    )
  }
  return {
    kind: 'task',
    async read(said, newestID) {
      const filters = said.publishTime === 'datetime' ? ['byMe', 'unpublished'] : ['byMe']
      const listed = (await Promise.all(filters.map((filter) => read(said, filter, newestID)))).flat()
      // Tasks are listed by their day, which a colleague may have changed.
      const moved = await readMoved({
        route: '/tasks/detail',
        newestID: isTaskKind(said.type) ? newestID : undefined,
        besides: listed.map(({ taskID }) => taskID),
        read: (taskID) => tasksApi.detail({ taskID, dayID: 0 }, { background: true }),
      })
      const own = moved.filter((detail) => isUser(detail.event.createrID) && isChanged(detail))
      const entries = await Promise.all(
        listed.map(async (item) => {
          const seemsSent = item.taskID > (newestID ?? 0) && isAsSaid(item, said)
          const whole = seemsSent && (await unlessRefused(tasksApi.detail(item, { background: true })))
          return { item: whole ? whole.event : item, isWhole: Boolean(whole) }
        }),
      )
      const others = own.map(({ event }) => ({ item: event, isWhole: false }))
      return [...entries, ...others].map(({ item, isWhole }) => ({
        ID: item.taskID,
        // Lists leave out the text, by which two reports of one thing differ: a department may share its login.
        isSame: (other) =>
          isAsSaid(item, other) && (!isWhole || textOnOneLine(item.text) === textOnOneLine(other.body)),
        title: item.title,
        place: itemPlace(item),
        words: wordsOf(item),
        date: item.deadline,
        // A planned one counts as made when it comes out.
        time: said.publishTime === 'datetime' ? undefined : item.createTime,
        saved: toSaved(item),
      }))
    },
  }
}
