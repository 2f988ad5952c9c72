import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'
import { isFinalRefusal, unlessRefused } from '@/core/http/refusals'
import { transport, type Interceptor } from '@/core/http/transport'
import { filled, isRecord, toNumber } from '@/lib/wire'
import { isSameOccurrence } from './occurrences'
import type { TaskKey } from './taskRecord'
import type { WireTask } from './wireTask'

function keyIn(data: object): TaskKey | undefined {
  const taskID = 'taskID' in data && toNumber(data.taskID)
  return taskID && 'dayID' in data ? { taskID, dayID: toNumber(data.dayID) } : undefined
}

/** The item that a request names, at its top or, as a save does, in one of its parts. `on` names it by another day. */
function itemIn(data: unknown): { item: TaskKey; on: (dayID: number) => object } | undefined {
  if (!isRecord(data)) return undefined
  const item = keyIn(data)
  if (item) return { item, on: (dayID) => ({ ...data, dayID }) }
  for (const [name, part] of Object.entries(data)) {
    const named = isRecord(part) && keyIn(part)
    if (named) return { item: named, on: (dayID) => ({ ...data, [name]: { ...part, dayID } }) }
  }
}

/** Where the item is by now. In place of an occurrence that is gone, the server may give another one. */
async function presentDayOf(item: TaskKey, endpoint: string): Promise<number | undefined> {
  const request = ajax<{ event: WireTask }>(endpoint)
  const body = { taskID: item.taskID, dayID: 0, background: true, loadActions: false }
  const answer = await unlessRefused(request.post(body).then(ensureSuccess))
  if (!answer) return undefined
  const { taskID, dayID, eventID, repeat } = answer.event
  const now = { taskID: toNumber(taskID), dayID: toNumber(dayID), eventID: toNumber(eventID) }
  const type = filled(repeat)?.type ?? 'noRepeat'
  return isSameOccurrence({ ...now, repeat: { type } }, item) ? now.dayID : undefined
}

/**
 * Tasks, repair orders, appointments and their like are named by their day, which changes with their deadline. Whoever knows one by
 * its former day, be it an open page, a notification, a list or a comment on its way, reaches it all the same: what the server
 * refuses is sent again if the item is on another day by now. How it says that it has found none, no two endpoints agree.
 */
export const followMoved: Interceptor = {
  onFailure(failure) {
    const { config } = failure
    const named = isFinalRefusal(failure) ? itemIn(config.data) : undefined
    const endpoint = config.url.includes('calendar') ? 'calendar2/detail' : 'tasks2/detail'
    // Nothing is left to ask once the server could not find it on any day.
    if (!named || (!named.item.dayID && config.url.endsWith(endpoint))) return undefined
    return presentDayOf(named.item, endpoint).then((dayID) => {
      if (dayID === undefined || dayID === named.item.dayID) throw failure
      return transport.send({ ...config, data: named.on(dayID) })
    })
  },
}
