import { computed, proxyRefs, reactive, shallowRef } from 'vue'
import { ignoreFeature } from '@/common/ignoring/ignoreFeature'
import { useItemDetail } from '@/common/item/useItemDetail'
import { useAction } from '@/core/errors/useAction'
import { leaveToList } from '@/core/navigation/leaveToList'
import { router } from '@/core/navigation/router'
import { user } from '@/core/session/user'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { path } from '@/lib/path'
import { rootBus } from '@/lib/rootBus'
import { toNumber } from '@/lib/wire'
import { disableNotifications } from '@/shell/items/itemRead'
import { idOf, typeOf, type ItemRef } from '@/shell/items/itemRef'
import { EVENT_TYPES } from '@/shell/items/typeTable'
import { useMemorize } from '@/shell/watchList/useMemorize'
import { isRepeating, keyOf, type TaskKey } from '@/tasks/item/taskRecord'
import { tasksApi } from '@/tasks/item/tasksApi'
import { subscribersOf } from '../calendars/subscribers'
import type { EventRecord } from '../event/eventRecord'
import { eventsApi, type EventDetail } from '../event/eventsApi'
import { askWhichToDelete, askWhichToEdit } from './askWhichRepeats'

const NOTIFICATION_TYPES = [...EVENT_TYPES, 'task', 'taskEvent']

export type EventDetailCtrl = ReturnType<typeof useEventDetailCtrl>

function commentsOf({ event }: EventDetail) {
  const { taskID, dayID, type, zubID, previousReadTime, commentPool, rights, calendarID } = event
  return {
    base: 'calendar/comments',
    subject: { taskID, dayID, type, zubID, previousReadTime },
    pool: commentPool,
    allowComment: rights.comment,
    exclusionCriteria: ['noCalendar'],
    audience: subscribersOf(calendarID),
  }
}

/** One occurrence of an appointment. A `dayID` of 0 leaves it to the server which one. */
export function useEventDetailCtrl(asked: TaskKey, firstRead: UpdatingPromise<EventDetail>) {
  const key = shallowRef(asked)

  function isAbout(reference: ItemRef): boolean {
    const { info } = reference
    const { taskID, dayID } = key.value
    if (!NOTIFICATION_TYPES.includes(typeOf(reference))) return false
    if (toNumber(info?.taskID) === taskID && toNumber(info?.dayID) === dayID) return true
    const eventID = source.data.value?.event.eventID
    return Boolean(eventID) && toNumber(idOf(reference)) === eventID
  }

  const source = useItemDetail<EventDetail>({
    read: (options) => eventsApi.detail(key.value, options),
    cachedRead: () => firstRead,
    isAbout,
    markRead(detail) {
      key.value = detail ? keyOf(detail.event) : key.value
      disableNotifications('taskEvent', { ...key.value, eventID: detail?.event.eventID })
    },
    commentsOf,
  })
  // A translation is written into it.
  const event = computed(() => source.data.value && reactive(source.data.value.event))

  const memorize = useMemorize('calendarEntry', event)
  const ignoring = computed(() => reactive(ignoreFeature.init(event.value?.roles)))
  const ignore = useAction((how: 'ignore' | 'unignore') =>
    ignoreFeature[how](ignoring.value, 'calendarEntry', key.value),
  )

  const answer = proxyRefs(
    useAction(async (action: string) => {
      await eventsApi.doAction(key.value, user.get().ID, action)
      await source.reload()
    }),
  )
  const observe = useAction(() => tasksApi.observe(key.value).then(source.reload))

  async function edit(current: EventRecord): Promise<void> {
    const mode = isRepeating(current) ? await askWhichToEdit() : undefined
    const address = path`/calendar/edit/${current.taskID}/${current.dayID}`
    if (mode || !isRepeating(current)) await router.push(mode ? `${address}/${mode}` : address)
  }

  const deleteEvent = useAction(async (current: EventRecord) => {
    const mode = await askWhichToDelete(current.title, isRepeating(current))
    if (!mode) return
    await eventsApi.delete(current, mode)
    rootBus.emit('itemRemoved', current)
    await leaveToList('/calendar')
  })

  return proxyRefs({
    load: source,
    detail: source.data,
    event,
    commentApi: source.commentApi,
    isMemorized: memorize.isMemorized,
    isFavored: memorize.isFavored,
    memorizeActions: memorize.actions,
    ignoring,
    ignore,
    answer,
    observe,
    edit,
    deleteEvent,
  })
}
