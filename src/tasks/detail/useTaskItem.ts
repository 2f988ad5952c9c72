import { computed, reactive } from 'vue'
import { useItemDetail } from '@/common/item/useItemDetail'
import type { CommentedItem } from '@/common/comments/useItemComments'
import { HttpFailure } from '@/core/http/request'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { isRecord } from '@/lib/wire'
import { disableNotifications } from '@/shell/items/itemRead'
import type { ItemRef } from '@/shell/items/itemRef'
import { alert } from '@/shell/screen/alert'
import { announceChange } from '../item/announceChange'
import { getCommentApiSubject } from '../item/involvement'
import { exclusionCriterionOf } from '../item/kinds'
import { isSameTask, type TaskKey, type TaskRecord } from '../item/taskRecord'
import { tasksApi, type TaskDetail } from '../item/tasksApi'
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
      allowComment: event.rights.comment,
      exclusionCriteria: [exclusionCriterionOf(event.type)],
    }
  )
}

/** One item of the task family, kept current. */
export function useTaskItem(key: TaskKey, { expectedType = '', sendQueue, close }: ItemHost) {
  const isAsked = (event: TaskKey) => isSameTask(event, key)
  const markRead = (detail?: TaskDetail) =>
    disableNotifications('taskEvent', { ...key, eventID: detail?.event.eventID })

  function ensureAsked(detail: TaskDetail): TaskDetail {
    if (!isAsked(detail.event)) throw new OtherItemError()
    return detail
  }

  const source = useItemDetail<TaskDetail>({
    read: (options) => tasksApi.detail(key, options).then(ensureAsked),
    cachedRead: () => tasksApi.cachedDetail(key).map(ensureAsked),
    beforeReload: sendQueue,
    markRead,
    isAbout,
    staleAfterMs: STALE_AFTER_MS,
    commentsOf,
    itemIn: 'event',
    onFailure: handleDetailLoadError,
  })
  /** Deep, because translating and renaming attachments write into it. */
  const item = computed(() => source.data.value && reactive(source.data.value.event))
  const kind = computed(() => detailKindOf(item.value ?? { type: expectedType }))

  function isAbout(reference: ItemRef): boolean {
    const eventID = item.value?.eventID
    return namesItem(reference, { ...key, eventID }, kind.value.tool?.notificationItemType)
  }

  function handleDetailLoadError(failure: unknown): void {
    const errors = isRecord(failure) && isRecord(failure.data) ? failure.data.errors : undefined
    if (failure instanceof OtherItemError) return
    if (errors === 'no access' || errors === 'NO_EVENT_FOUND') rootBus.emit('itemRemoved', key)
    if (failure instanceof HttpFailure && failure.status <= 0) {
      if (item.value) return
      void alert(t('The entry could not be retrieved. Please check your internet connection.', 'tasks'))
    } else if (errors === 'no access') {
      void alert(t('You are not allowed to see this entry.', 'tasks'))
      close()
    } else if (errors === 'NO_EVENT_FOUND') {
      void alert(t('This entry was not found. Maybe it has been moved or deleted.', 'tasks'))
      markRead()
      close()
    } else {
      void alert(t('An unkown error happened. Please send us feedback on this.', 'tasks'))
    }
  }

  /** Shows the item as a change has left it. */
  function applyItem(event: TaskRecord): void {
    if (isAsked(event) && !source.show({ ...source.data.value, event })) announceChange(key)
  }

  return { ...source, item, kind, applyItem }
}
