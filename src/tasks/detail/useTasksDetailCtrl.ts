import { computed, proxyRefs, shallowRef } from 'vue'
import { user } from '@/core/session/user'
import type { ItemRef } from '@/shell/items/itemRef'
import { quivoraIntent } from '@/shell/intents/quivoraIntent'
import { extendInfos } from '../item/extendInfos'
import { isRepeating, type TaskKey } from '../item/taskRecord'
import { editItem } from './actions/editItem'
import { useStatusActions } from './actions/useStatusActions'
import { useChecklistHost } from './checklist/useChecklistHost'
import { useCheckpointScan } from './checklist/useCheckpointScan'
import { detailKindOf, type DetailKind } from './detailKind'
import { includeInAnalyticsModal } from './dialogs/detailDialogs'
import { useDetailComments } from './useDetailComments'
import { useItemUpkeep } from './useItemUpkeep'
import { useTaskItem } from './useTaskItem'

export type TasksDetailCtrl = ReturnType<typeof useTasksDetailCtrl>

interface DetailHost {
  /** The type of item that is expected, for the title while it loads. */
  expectedType?: string
  close: (kind: DetailKind) => void
}

/** The detail of one item of the task family. Its fields are reactive: read them instead of destructuring. */
export function useTasksDetailCtrl(key: TaskKey, host: DetailHost) {
  const source = useTaskItem(key, closeDetails)
  const { item } = source
  const kind = computed(() => detailKindOf(item.value ?? { type: host.expectedType ?? '' }))

  const checklist = useChecklistHost(item, {
    reloadItem,
    complete: (action) => actions.statusActionDetail(action),
  })
  const actions = useStatusActions(source, { checklist, reloadItem, edit })
  const { lastActivity } = useItemUpkeep(source, kind, { reloadItem, onOpened: handleOpenedActivity })
  const comments = useDetailComments(source, reloadItem, () => lastActivity.value)

  /** Queued answers go first: the item that comes back would not know of them. Never rejects. */
  async function reloadItem(): Promise<void> {
    await checklist.sendQueue().then(
      () => source.read(),
      () => undefined,
    )
  }

  function closeDetails(): void {
    checklist.releaseGuard()
    host.close(kind.value)
  }

  async function edit(): Promise<void> {
    if (item.value) await editItem(item.value, kind.value.tool)
  }

  async function openIncludeInAnalyticsModal(): Promise<void> {
    if (!item.value) return
    await includeInAnalyticsModal(item.value)
    await reloadItem()
  }

  /** The save that the member comes from. */
  const saved = shallowRef<ItemRef>()

  function handleOpenedActivity(activity: ItemRef): void {
    comments.pointOutNewComment(activity)
    if (!item.value || !activity.fromCreate || saved.value) return
    saved.value = activity
    const { zubID, includeInAnalytics } = item.value
    const isNewSeries = activity.fromCreate === 'create' && isRepeating(item.value) && !kind.value.another
    if (isNewSeries && !includeInAnalytics && user.hasProduct('analytics', zubID))
      void openIncludeInAnalyticsModal()
  }

  function createAnother(): void {
    const { another } = kind.value
    const infos = { ...saved.value, zubID: item.value?.zubID }
    if (another) quivoraIntent.handle(quivoraIntent.create(another.intentType, infos))
  }

  return proxyRefs({
    item,
    view: computed(() => item.value && extendInfos(item.value)),
    extras: source.extras,
    loading: source.loading,
    failed: source.failed,
    kind,
    commentApi: comments.commentApi,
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
