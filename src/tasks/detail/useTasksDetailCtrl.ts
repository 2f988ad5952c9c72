/*
 * Puts together the state and the actions of one item's detail. `useTaskItem` holds the loaded
 * item, and the checklist, the status actions and the edit form work on it, calling one another
 * through callbacks. When the item first arrives, `followSave` compares it with the last opened
 * activity, to see whether it comes from a save just made. That decides whether a further entry is
 * offered and whether the analytics dialog opens.
 */
import { computed, proxyRefs, shallowRef, watch } from 'vue'
import { statedAbsence } from '@/core/http/meansNotFound'
import { user } from '@/core/session/user'
import { toNumber } from '@/lib/wire'
import type { ItemRef } from '@/shell/items/itemRef'
import { lastOpenedAcivity } from '@/shell/items/openActivity'
import { quivoraIntent } from '@/shell/intents/quivoraIntent'
import { extendInfos } from '../item/extendInfos'
import { isRepeating, isSameTask, type TaskKey, type TaskRecord } from '../item/taskRecord'
import type { TaskDetail } from '../item/tasksApi'
import { editItem } from './actions/editItem'
import { useDetailStatus } from './actions/useDetailStatus'
import { useChecklistHost } from './checklist/useChecklistHost'
import { useCheckpointScan } from './checklist/useCheckpointScan'
import type { DetailKind } from './detailKind'
import { includeInAnalyticsModal } from './dialogs/detailDialogs'
import { useTaskItem } from './useTaskItem'

export type TasksDetailCtrl = ReturnType<typeof useTasksDetailCtrl>

interface DetailHost {
  /** The type of item that is expected, for the title while it loads. */
  expectedType?: string
  close: (kind: DetailKind) => void
}

/** The detail of one item of the task family. Its fields are reactive: read them instead of destructuring. */
export function useTasksDetailCtrl(key: TaskKey, host: DetailHost) {
  const source = useTaskItem(key, {
    expectedType: host.expectedType,
    // `checklist` is declared further down, so this callback may run only after setup has passed
    // that line; an earlier call would throw. The same holds for `actions` below.
    sendQueue: () => checklist.sendQueue(),
    close: () => host.close(kind.value),
  })
  const { item, kind, reload: reloadItem } = source

  const checklist = useChecklistHost(item, {
    reloadItem,
    complete: (action) => actions.changeStatus(action),
  })
  const actions = useDetailStatus(source, { checklist, edit })

  // Only a failure that states the item's absence ends the checklist; a plain server error leaves
  // it running. The sync flush does this in the same step that sets the failure.
  watch(source.failure, (failure) => statedAbsence(failure) && checklist.end(), { flush: 'sync' })

  function closeDetails(): void {
    checklist.end()
    host.close(kind.value)
  }

  async function edit(): Promise<void> {
    if (item.value) await editItem(item.value, kind.value.tool)
  }

  async function openIncludeInAnalyticsModal(): Promise<void> {
    if (!item.value) return
    await includeInAnalyticsModal(item.value)
    // Skipped if the dialog rejects.
    await reloadItem()
  }

  /** The save that the member comes from. */
  const saved = shallowRef<ItemRef>()

  // Fires for the first change only, so reloads do not open the dialog again.
  watch(item, followSave, { once: true })

  function followSave(current: TaskRecord | undefined): void {
    const activity = lastOpenedAcivity()
    if (!current || !activity?.fromCreate) return
    // The last activity may concern a different item, which must not mark this one as just saved.
    if (!isSameTask({ taskID: toNumber(activity.taskID), dayID: toNumber(activity.dayID) }, current)) return
    saved.value = activity
    const { zubID, includeInAnalytics } = current
    // Any truthy `fromCreate` sets `saved`, but the dialog needs exactly "create", a repeating
    // item and a kind without `another`.
    const isNewSeries = activity.fromCreate === 'create' && isRepeating(current) && !kind.value.another
    if (isNewSeries && !includeInAnalytics && user.hasProduct('analytics', zubID))
      void openIncludeInAnalyticsModal()
  }

  /** Whoever reports several faults in one room picks the room once. */
  function createAnother(): void {
    const { another } = kind.value
    if (!another || !item.value) return
    const { zubID, type, locationID, locExtra, categoryID, catExtra } = item.value
    const infos = { zubID, type, locationID, locExtra, categoryID, catExtra }
    quivoraIntent.handle(quivoraIntent.create(another.intentType, infos))
  }

  // Unwrapping goes one level deep: `ctrl.item` is the record itself, while refs inside `load`
  // still need `.value`.
  return proxyRefs({
    item,
    view: computed(() => item.value && extendInfos(item.value)),
    extras: computed((): Partial<TaskDetail> => source.data.value ?? {}),
    load: source,
    kind,
    commentApi: source.commentApi,
    clApi: checklist.clApi,
    ...useCheckpointScan(checklist.clApi),
    ...actions,
    createAnotherEntry: computed(() => saved.value && kind.value.another?.label),
    createAnother,
    reloadItem,
    closeDetails,
    edit,
    openIncludeInAnalyticsModal,
  })
}
