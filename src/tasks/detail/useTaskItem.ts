import { computed, reactive } from 'vue'
import { useItemDetail } from '@/common/item/useItemDetail'
import type { CommentedItem } from '@/common/comments/useItemComments'
import { statedAbsence } from '@/core/http/meansNotFound'
import { isLackOfNetwork } from '@/core/http/refusals'
import { useLoadOnce } from '@/core/http/useLoad'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { toNumber } from '@/lib/wire'
import { absenceText } from '@/shell/detail/absenceText'
import { disableNotifications } from '@/shell/items/itemRead'
import type { ItemRef } from '@/shell/items/itemRef'
import { alert } from '@/shell/screen/alert'
import { announceChange } from '../item/announceChange'
import { getCommentApiSubject } from '../item/involvement'
import { exclusionCriterionOf } from '../item/kinds'
import { withActions } from '../item/listingDetails'
import { isAsked } from '../item/occurrences'
import { isRepeating, keyOf, type TaskKey, type TaskRecord } from '../item/taskRecord'
import { tasksApi, type TaskDetail } from '../item/tasksApi'
import { usePresentKey } from '../item/usePresentKey'
import { detailKindOf } from './detailKind'
import { namesItem } from './itemFacts'

const STALE_AFTER_MS = 300_000

/** The server has answered with another item than it was asked for. */
class OtherItemError extends Error {}

export type TaskItem = ReturnType<typeof useTaskItem>

interface ItemHost {
  /** Of the item that is expected, until it has loaded. */
  expectedType?: string
  /** Sends the answers that are queued: the item that comes back would not know of them. */
  sendQueue: () => Promise<void>
  /** Called when it turns out that the item cannot be shown. */
  close: () => void
}

function commentsOf({ event }: TaskDetail): CommentedItem | undefined {
  return (
    event.rights && {
      base: 'tasks2/comments',
      subject: getCommentApiSubject(event),
      pool: event.commentPool,
      readPool: async () => (await tasksApi.detail(event, { background: true })).event.commentPool,
      isOnly: !isRepeating(event),
      allowComment: event.rights.comment,
      exclusionCriteria: [exclusionCriterionOf(event.type)],
    }
  )
}

/** One item of the task family, kept current. A `dayID` of 0 leaves it to the server which occurrence. */
export function useTaskItem(asked: TaskKey, { expectedType = '', sendQueue, close }: ItemHost) {
  const key = usePresentKey(asked)

  /** Whether it is the item on show, which then goes on with its present day. */
  function isIt(event: TaskRecord, wanted = key.value): boolean {
    if (!isAsked(event, wanted)) return false
    key.value = keyOf(event)
    return true
  }

  function ensureIt(detail: TaskDetail, wanted?: TaskKey): TaskDetail {
    if (!isIt(detail.event, wanted)) throw new OtherItemError()
    return detail
  }

  const source = useItemDetail<TaskDetail>({
    async read(options) {
      const detail = ensureIt(await tasksApi.detail(key.value, options))
      return { ...detail, event: await withActions(detail.event) }
    },
    // What is stored may be from before it was moved.
    cachedRead: () => tasksApi.cachedDetail(asked).map((detail) => ensureIt(detail, asked)),
    beforeReload: sendQueue,
    markRead: ({ event }) => disableNotifications('taskEvent', { ...key.value, eventID: event.eventID }),
    isAbout,
    // An edit may have changed all days of a series.
    showsStateOf: (_, { info }) => toNumber(info?.taskID) === asked.taskID,
    staleAfterMs: STALE_AFTER_MS,
    commentsOf,
    itemIn: 'event',
    onFailure: handleDetailLoadError,
  })
  /** Deep, because translating and renaming attachments write into it. */
  const item = computed(() => source.data.value && reactive(source.data.value.event))
  const kind = computed(() => detailKindOf(item.value ?? { type: expectedType }))

  // The first answer shows at once. If it lacks the actions, they follow.
  useLoadOnce(async () => {
    const shown = item.value
    if (!shown || shown.actions) return
    shown.actions = (await withActions(shown)).actions
    rootBus.emit('itemUpdated', shown)
  }, item)

  function isAbout(reference: ItemRef): boolean {
    const eventID = item.value?.eventID
    return namesItem(reference, { ...key.value, eventID }, kind.value.tool?.notificationItemType)
  }

  let isLeft = false
  function handleDetailLoadError(failure: unknown): void {
    const absence = statedAbsence(failure)
    // Another read may fail before the next screen is there.
    if (isLeft || failure instanceof OtherItemError) return
    if (absence) {
      isLeft = true
      rootBus.emit('itemRemoved', key.value)
      void alert(absenceText(absence))
      close()
    } else if (isLackOfNetwork(failure)) {
      if (item.value) return
      void alert(t('The entry could not be retrieved. Please check your internet connection.', 'tasks'))
    } else {
      void alert(t('An unkown error happened. Please send us feedback on this.', 'tasks'))
    }
  }

  /** Shows the item as a change has left it. */
  function applyItem(event: TaskRecord): void {
    if (isIt(event) && !source.show({ ...source.data.value, event })) announceChange(event)
  }

  return { ...source, item, kind, applyItem }
}
