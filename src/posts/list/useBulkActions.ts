import { Archive, ArchiveRestore, MailOpen } from 'lucide'
import { computed, proxyRefs } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { t } from '@/i18n/lang'
import type { Selection } from '@/shell/list/selection/useSelection'
import { postKinds, type PostKind } from '../post/postKinds'
import { postsApi } from '../post/postsApi'

/** What can be done with the selected posts at once. A failure keeps the selection. */
export function useBulkActions(
  kind: PostKind,
  selection: Selection<number>,
  { isArchive, reload }: { isArchive: () => boolean; reload: () => unknown },
) {
  const api = postsApi(kind)

  const { run, isBusy } = useAction(async (change: (IDs: readonly number[]) => Promise<unknown>) => {
    if (!selection.selectedItems.length) return
    await change(selection.selectedItems)
    selection.end()
    void reload()
  })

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

  return proxyRefs({ actions, isBusy })
}
