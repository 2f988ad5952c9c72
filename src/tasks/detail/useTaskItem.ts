import { onScopeDispose, ref, shallowRef } from 'vue'
import { HttpFailure } from '@/core/http/request'
import { t } from '@/i18n/lang'
import { rootBus } from '@/lib/rootBus'
import { isRecord } from '@/lib/wire'
import { disableNotifications } from '@/shell/items/itemRead'
import { alert } from '@/shell/screen/alert'
import type { TaskKey, TaskRecord } from '../item/taskRecord'
import { tasksApi, type TaskDetail } from '../item/tasksApi'

declare module '@/lib/rootBus' {
  interface AppEvents {
    /** Work that began on an earlier screen of the item has changed it. */
    taskOutdated: [item: TaskKey]
  }
}

const isSame = (a: TaskKey, b: TaskKey) => a.taskID === b.taskID && a.dayID === b.dayID

export type TaskItem = ReturnType<typeof useTaskItem>

/** One item as the server last told it. `close` is called when it turns out that it cannot be shown. */
export function useTaskItem(key: TaskKey, close: () => void) {
  /** Deep, because translating and renaming attachments write into it. */
  const item = ref<TaskRecord>()
  const extras = shallowRef<Omit<TaskDetail, 'event'>>({})
  const loading = ref(true)
  const failed = ref(false)
  /** The shown item came without the member asking for it, so it does not count as read. */
  const isFromBackground = ref(false)
  let lastAsked = 0
  let lastApplied = 0
  let isGone = false

  const markRead = (eventID?: number) => disableNotifications('taskEvent', { ...key, eventID })

  function show({ event, ...more }: TaskDetail, turn: number, background = false): void {
    if (isGone || turn < lastApplied) return
    loading.value = false
    if (!isSame(event, key)) return
    lastApplied = turn
    failed.value = false
    isFromBackground.value = background
    extras.value = { ...extras.value, ...more }
    item.value = event
    if (!background) markRead(event.eventID)
    rootBus.emit('itemUpdated', event)
  }

  function handleDetailLoadError(failure: unknown, turn: number): void {
    if (isGone || turn < lastApplied) return
    loading.value = false
    failed.value = true
    const errors = isRecord(failure) && isRecord(failure.data) ? failure.data.errors : undefined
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

  /** Never rejects. */
  async function read(options: { background?: true } = {}): Promise<void> {
    if (isGone) return
    const turn = ++lastAsked
    loading.value = !item.value
    if (!options.background) markRead()
    await tasksApi.detail(key, options).then(
      (detail) => show(detail, turn, options.background),
      (failure: unknown) => handleDetailLoadError(failure, turn),
    )
  }

  /** Shows the item as a change has left it. Reads that were begun before are out of date. */
  function applyItem(event: TaskRecord): void {
    if (isGone) rootBus.emit('taskOutdated', key)
    else show({ event }, ++lastAsked)
  }

  onScopeDispose(() => (isGone = true))
  markRead()
  void tasksApi.cachedDetail(key).each(
    (detail) => show(detail, 0),
    (failure) => handleDetailLoadError(failure, 0),
  )

  return { item, extras, loading, failed, isFromBackground, read, applyItem, isShown: isSame.bind(null, key) }
}
