import { ajax, placeOfEntry, type StoredPlace } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { readEach, type WireFlag, type WireList, type WireNumber } from '@/lib/wire'
import { allUpToDate } from '@/shell/items/itemChanges'
import { isAsked } from '@/tasks/item/occurrences'
import { keyOf, type EditMode, type TaskKey } from '@/tasks/item/taskRecord'
import { toEvent, toEventEntry, type EventEntry, type EventRecord, type WireEvent } from './eventRecord'

interface ListAnswer {
  events?: WireList<WireEvent>
  /** A search answers with these instead. */
  results?: WireList<WireEvent>
}

export interface EventAnswer {
  success?: boolean
  event?: WireEvent | null
  /** Who edited it, and when. */
  updateHistory?: WireList<{ userID: WireNumber; createTime: WireNumber }>
  /** Another member is editing it. */
  isLocked?: WireFlag
}

export interface EventDetail extends Pick<EventAnswer, 'updateHistory' | 'isLocked'> {
  event: EventRecord
}

const SEARCH_TYPE = 11

function toEntries(answer: ListAnswer): EventEntry[] {
  const { events, results } = ensureHolds(answer, 'events', 'results')
  return readEach(events ?? results, toEventEntry)
}

const entriesIn = (answers: UpdatingPromise<ListAnswer>) =>
  answers.map((answer) => allUpToDate(toEntries(answer), answers.askedAt()))

export function toEventDetail(answer: EventAnswer): EventDetail {
  const { event, updateHistory, isLocked } = ensureSuccess(answer)
  if (!event) throw new Error('The answer holds no appointment')
  return { event: toEvent(event), updateHistory, isLocked }
}

const DETAIL = 'calendar2/detail'
const detailRequest = (place?: StoredPlace) => ajax<EventAnswer>(DETAIL, { place })

/** The stored answer of a cached read comes first, then the fresh one. */
export const eventsApi = {
  /** From the midnight `start` to the end of the day that begins with `end`, in Unix seconds. */
  range: (start: number, end: number): Promise<EventEntry[]> =>
    ajax<ListAnswer>('calendar2.json').post({ start, end }).then(toEntries),
  cachedRange: (start: number, end: number, place?: StoredPlace) =>
    entriesIn(ajax<ListAnswer>('calendar2.json', { place }).postc({ start, end })),

  cachedSearch: (q: string) =>
    entriesIn(
      ajax<ListAnswer>('sphinxSearch.json', { place: { name: 'calendar/search', of: q } }).postc({
        q,
        type: SEARCH_TYPE,
        listingObj: true,
        sort: 'time',
      }),
    ),

  /** A read in the `background` does not count as the member having seen the appointment. */
  detail: (item: TaskKey, options: { background?: true; isEdit?: true } = {}) =>
    detailRequest()
      .post({ ...keyOf(item), ...options })
      .then(toEventDetail),

  /** In place of an appointment that is gone, the server may give another one of its series. */
  isThere: (item: TaskKey): Promise<boolean> =>
    eventsApi.detail(item, { background: true }).then(({ event }) => isAsked(event, item)),

  cachedDetail: (item: TaskKey) =>
    detailRequest(placeOfEntry(DETAIL, item.taskID, keyOf(item)))
      .postc(keyOf(item))
      .map(toEventDetail),

  /** Answers an invitation. */
  doAction: (item: TaskKey, userID: number, action: string) =>
    ajax('calendar2/doAction')
      .post({ userID, action, ...keyOf(item) })
      .then(ensureNotRefused),

  delete: (item: TaskKey, editMode: EditMode) =>
    ajax('calendar2/delete')
      .post({ editOptions: { editMode, ...keyOf(item) } })
      .then(ensureNotRefused),
}
