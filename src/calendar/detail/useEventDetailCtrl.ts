/*
 * Loads one occurrence of an appointment, keeps it current, and lets the member answer, edit or
 * delete it. The reads that are shown pass through `follow`, which sets `key` to the occurrence
 * that the server answered with, and later requests use that key. This is how an asked `dayID` of
 * 0 becomes a real day. Removal is announced on `rootBus`, whether it happened here or was noticed
 * by a read.
 */
import { computed, proxyRefs, watch } from 'vue'
import { ifNoLonger } from '@/common/sending/ifGone'
import { ensureAsShown, readAgain, readsSame } from '@/common/sending/readAgain'
import { useItemAction } from '@/common/item/useItemAction'
import { useItemDetail } from '@/common/item/useItemDetail'
import { thereIf } from '@/core/errors/outcome'
import { meansNotFound } from '@/core/http/meansNotFound'
import { areaLocks } from '@/core/members/role/areaLocks'
import { leaveToList } from '@/core/navigation/leaveToList'
import { router } from '@/core/navigation/router'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import type { UpdatingPromise } from '@/lib/DeferredWithUpdate'
import { path } from '@/lib/path'
import { rootBus } from '@/lib/rootBus'
import { toNumber } from '@/lib/wire'
import { disableNotifications } from '@/shell/items/itemRead'
import { idOf, typeOf, type ItemRef } from '@/shell/items/itemRef'
import { EVENT_TYPES } from '@/shell/items/typeTable'
import { askWhichToDelete, askWhichToEdit } from '@/tasks/item/askWhichRepeats'
import { isRepeating, isSameTask, keyOf, type TaskKey } from '@/tasks/item/taskRecord'
import { usePresentKey } from '@/tasks/item/usePresentKey'
import { noteSending } from '@/ui/gestures/meantTaps'
import { subscribersOf } from '../calendars/subscribers'
import type { EventRecord } from '../event/eventRecord'
import { eventsApi, type EventDetail } from '../event/eventsApi'
import { hasAnswered } from '../event/participation'

/**
 * References to an appointment can also come under the words for tasks, so the type alone does not
 * settle what they are about.
 */
const NOTIFICATION_TYPES = [...EVENT_TYPES, 'task', 'taskEvent']

/** To what, when and where the member is invited. */
const TERMS = ['title', 'text', 'startTime', 'endTime', 'isAllDay', 'locationID', 'locExtra'] as const

export type EventDetailCtrl = ReturnType<typeof useEventDetailCtrl>

function commentsOf({ event }: EventDetail) {
  const { taskID, dayID, type, zubID, previousReadTime, commentPool, rights, calendarID } = event
  return {
    base: 'calendar/comments',
    subject: { taskID, dayID, type, zubID, previousReadTime },
    pool: commentPool,
    // Reads the whole detail for the sake of its comments. The rest of the answer is dropped and
    // does not change what is shown.
    readPool: async () => (await eventsApi.detail(event, { background: true })).event.commentPool,
    isOnly: !isRepeating(event),
    allowComment: rights.comment,
    exclusionCriteria: [areaLocks.calendar2],
    withEmptyGroups: true,
    audience: subscribersOf(calendarID),
  }
}

/** One occurrence of an appointment. A `dayID` of 0 leaves it to the server which one. */
export function useEventDetailCtrl(asked: TaskKey, firstRead: UpdatingPromise<EventDetail>) {
  const key = usePresentKey(asked)

  /** Its day may have changed. */
  function follow(detail: EventDetail): EventDetail {
    key.value = keyOf(detail.event)
    return detail
  }

  function isAbout(reference: ItemRef): boolean {
    const { info } = reference
    if (!NOTIFICATION_TYPES.includes(typeOf(reference))) return false
    // Compared with the present key, not the asked one, since the day may have changed after
    // opening.
    if (isSameTask({ taskID: toNumber(info?.taskID), dayID: toNumber(info?.dayID) }, key.value)) return true
    const eventID = source.data.value?.event.eventID
    // Without a loaded event, or with an event ID of 0, nothing may match here; a reference whose
    // own ID reads as 0 would otherwise be taken for this appointment.
    return Boolean(eventID) && toNumber(idOf(reference)) === eventID
  }

  const source = useItemDetail<EventDetail>({
    read: async (options) => follow(await eventsApi.detail(key.value, options)),
    cachedRead: () => firstRead.map(follow),
    isAbout,
    // An edit may have changed all days of a series.
    showsStateOf: (_, { info }) => toNumber(info?.taskID) === asked.taskID,
    markRead: (detail) => disableNotifications('taskEvent', { ...key.value, eventID: detail.event.eventID }),
    commentsOf,
    itemIn: 'event',
  })
  // A read that finds nothing means that the appointment was removed elsewhere. The watcher fires
  // again when the failure goes away, hence the check before announcing.
  watch(
    () => meansNotFound(source.failure.value),
    (isGone) => isGone && rootBus.emit('itemRemoved', { itemType: 'calendarEntry', ...key.value }),
  )
  const event = computed(() => source.data.value?.event)

  const answer = useItemAction({
    catchUp() {
      // Taken before the read, so that a reload in between cannot replace what the member was
      // looking at.
      const shown = event.value
      // Compares the fresh appointment with the shown one in its terms only: a start moved from 10
      // to 11 o'clock counts as a difference, a new comment does not. With nothing shown there is
      // nothing to differ from.
      return ensureAsShown(readAgain(eventsApi.detail(key.value, { background: true }).then(follow)), {
        isSame: ({ event: now }) => !shown || readsSame(now, shown, TERMS),
        show: source.show,
      })
    },
    send(action: string) {
      const sending = eventsApi.doAction(key.value, user.get().ID, action)
      // The next answer comes in the place of this one.
      noteSending(sending)
      return sending
    },
    async findOut(action) {
      // Asks the server whether the answer is listed for the member. This read only looks, so it
      // leaves the key and the screen alone.
      const { event: now } = await eventsApi.detail(key.value, { background: true })
      return thereIf(hasAnswered(now, user.get().ID, action))
    },
    after: source.reload,
  })

  async function edit(current: EventRecord): Promise<void> {
    // A single appointment needs no question and has no mode.
    const mode = isRepeating(current)
      ? await askWhichToEdit(
          t('Which appointments do you want to edit?', 'calendar'),
          t('Edit only this appointment', 'calendar'),
        )
      : undefined
    const address = path`/calendar/edit/${current.taskID}/${current.dayID}`
    // For a series, no mode means that the question was dismissed, so the member stays here. With
    // task 12, day 5 and the mode `onlyMe` the address is /calendar/edit/12/5/onlyMe; a single
    // appointment leaves the last part out.
    if (mode || !isRepeating(current)) await router.push(mode ? `${address}/${mode}` : address)
  }

  const deleteEvent = useItemAction({
    ask: (current: EventRecord) =>
      askWhichToDelete(current, t('Delete this appointment for ALL users?', 'calendar')),
    send: eventsApi.delete,
    findOut: (current) => ifNoLonger(eventsApi.isThere(current)),
    // The record can be sent as it is, because it carries the `itemType`, `taskID` and `dayID`
    // that the message needs.
    after: (current) => rootBus.emit('itemRemoved', current),
    leave: () => leaveToList('/calendar'),
  })

  return proxyRefs({
    load: source,
    detail: source.data,
    event,
    commentApi: source.commentApi,
    answer,
    edit,
    deleteEvent,
  })
}
