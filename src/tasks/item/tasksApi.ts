import { ajax, placeOfEntry } from '@/core/http/ajax'
import { ensureHolds, ensureNotRefused, ensureSuccess } from '@/core/http/answers'
import {
  filled,
  readEach,
  toList,
  type WireFlag,
  type WireList,
  type WireNumber,
  type WireRecord,
} from '@/lib/wire'
import { isAsked } from './occurrences'
import { keyOf, type EditMode, type TaskKey, type TaskRecord } from './taskRecord'
import { toTask } from './toTask'
import type { WireTask } from './wireTask'

interface TaskEdit {
  userID: WireNumber
  createTime: WireNumber
}

interface NamedAsset {
  ID: WireNumber
  name?: string
}

/** What a save, an action or a detail request answers. */
export interface EventAnswer {
  success: boolean
  event: WireTask
}

export interface DetailAnswer extends EventAnswer {
  /** Who edited the item, and when. */
  updateHistory?: WireList<TaskEdit>
  /** Another member is editing the item. */
  isLocked?: WireFlag
  asset?: WireRecord<NamedAsset>
}

export interface TaskDetail extends Pick<DetailAnswer, 'isLocked'> {
  event: TaskRecord
  updateHistory?: TaskEdit[]
  asset?: NamedAsset
}

export interface ListingAnswer {
  events?: WireList<WireTask>
  /** A search answers with these instead. */
  results?: WireList<WireTask>
  next?: WireNumber | null
  showMore?: boolean
}

/** A field's value in the form that the server takes. */
export interface FieldValue {
  name: string
  value: unknown
  meta?: Record<string, unknown>
}

export interface ActionRequest extends TaskKey {
  action: string
  userID?: number | 'global'
  result?: string
  ticket?: string
  additionalFields?: FieldValue[]
}

export type DetailType = 'actions' | 'recipients' | 'recipientActions' | 'rights'

export function toDetail(answer: DetailAnswer): TaskDetail {
  const { event, updateHistory, asset, isLocked } = ensureSuccess(answer)
  return { event: toTask(event), updateHistory: toList(updateHistory), asset: filled(asset), isLocked }
}

export const entriesOf = (answer: ListingAnswer): TaskRecord[] | undefined => {
  const entries = answer.events ?? answer.results
  return entries ? readEach(entries, toTask).filter(({ taskID }) => taskID) : undefined
}

const write = (action: string, body: object) => ajax(`tasks2/${action}`).post(body).then(ensureNotRefused)
const DETAIL = 'tasks2/detail'
const detailRequest = () => ajax<DetailAnswer>(DETAIL)

/** The endpoints that all kinds of item share. A refusal rejects. */
export const tasksApi = {
  /** A read in the `background` does not count as the member having seen the item. */
  detail: (item: TaskKey, options: { background?: true } = {}) =>
    detailRequest()
      .post({ ...keyOf(item), ...options, loadActions: false })
      .then(toDetail),

  /** In place of an entry that is gone, the server may give another one of its series. */
  isThere: (item: TaskKey): Promise<boolean> =>
    tasksApi.detail(item, { background: true }).then(({ event }) => isAsked(event, item)),

  /** The stored answer first, then the fresh one. */
  cachedDetail: (item: TaskKey) =>
    ajax<DetailAnswer>(DETAIL, { place: placeOfEntry(DETAIL, item.taskID, keyOf(item)) })
      .postc({ ...keyOf(item), loadActions: false })
      .map(toDetail),

  /** Resolves with the item as the action left it. */
  async doAction(request: ActionRequest): Promise<TaskRecord> {
    const endpoint = request.action === 'remindAll' ? 'tasks2/remindAll' : 'tasks2/doAction'
    const answer = await ajax<EventAnswer>(endpoint).post({ ...request, loadActions: false })
    return toTask(ensureSuccess(answer).event)
  },

  listingDetails: (item: TaskKey, detailType: DetailType, recipientID: number | null) =>
    ajax<WireTask>('tasks2/addListingDetails.json')
      .post({ ...keyOf(item), detailType, recipientID })
      .then((answer) => ensureHolds(answer, 'actions', 'recipients', 'realRecipients', 'rights')),

  delete: (item: TaskKey, editMode: EditMode) =>
    write('delete', { editOptions: { editMode, ...keyOf(item) } }),
  observe: (item: TaskKey) => write('observe', keyOf(item)),
  includeInAnalytics: (item: TaskKey, includeInAnalytics: boolean) =>
    write('includeInAnalytics', { ...keyOf(item), includeInAnalytics }),
  /** Parks a repair order; an empty state takes it up again. */
  setSecondaryState: (item: TaskKey, state: string, reason: string) =>
    write('setSecondaryState', { ...keyOf(item), state, reason }).then(ensureSuccess),
}
