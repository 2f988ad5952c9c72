import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'
import { keyOf, type TaskKey } from '../../item/taskRecord'

const ProposalDialog = lazyDialog(() => import('./ProposalDialog.vue'))

/** Shows an existing item on top of the current screen, which keeps its address, header and input. */
export const openProposalModal = {
  open: (item: TaskKey): DialogHandle<void> => dialogs.open(ProposalDialog, { itemKey: keyOf(item) }),
}
