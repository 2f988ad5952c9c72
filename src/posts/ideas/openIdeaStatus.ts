import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'
import type { PostRecord } from '../post/postRecord'

const IdeaStatusSheet = lazyDialog(() => import('./IdeaStatusSheet.vue'))

/** Lets the member move an idea to another state. True once the server has taken it. */
export async function openIdeaStatus(idea: PostRecord): Promise<boolean> {
  const dialog: DialogHandle<true> = dialogs.open(IdeaStatusSheet, { idea })
  return (await unlessDismissed(dialog)) ?? false
}
