/*
 * Offers the actions for a selection of posts and runs them through one shared item action. Each
 * button hands over an API function, which is called with the selected IDs; afterwards the
 * selection ends and the list is reloaded.
 */
import { Archive, ArchiveRestore, MailOpen } from 'lucide'
import { computed, proxyRefs } from 'vue'
import { useItemAction } from '@/common/item/useItemAction'
import { t } from '@/i18n/lang'
import type { Selection } from '@/shell/list/selection/useSelection'
import { toast } from '@/ui/toast/toast'
import { postKinds, type PostKind } from '../post/postKinds'
import { postsApi } from '../post/postsApi'

/** What can be done with the selected posts at once. A failure keeps the selection. */
export function useBulkActions(
  kind: PostKind,
  selection: Selection<number>,
  { isArchive, reload }: { isArchive: () => boolean; reload: () => unknown },
) {
  // Fetched once, because the functions themselves are compared below to tell archiving from the
  // rest.
  const api = postsApi(kind)

  const action = useItemAction({
    // An empty selection answers false here.
    ask: () => Promise.resolve(selection.selectedItems.length > 0),
    send: (change: (IDs: readonly number[]) => Promise<unknown>) => change(selection.selectedItems),
    after(change) {
      selection.end()
      if (change === api.archiveAll) toast.success(t('Archived', 'news'))
      void reload()
    },
  })
  const { run } = action

  const actions = computed(() => {
    const unread = { label: t('Mark unread', 'news'), icon: MailOpen, run: () => run(api.markAllUnread) }
    if (!postKinds[kind].hasArchive) return [unread]
    return [
      unread,
      isArchive()
        ? { label: t('Unarchive', 'news'), icon: ArchiveRestore, run: () => run(api.unarchiveAll) }
        : { label: t('Archive', 'news'), icon: Archive, run: () => run(api.archiveAll) },
    ]
  })

  // A computed value keeps isBusy current; reading it once here would freeze it.
  return proxyRefs({ actions, isBusy: computed(() => action.isBusy) })
}
