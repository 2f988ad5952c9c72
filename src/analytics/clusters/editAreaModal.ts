import { dialogs } from '@/ui/dialogs/dialogs'
import ClusterDialog from './ClusterDialog.vue'
import type { Cluster } from './clustersApi'

export const editAreaModal = {
  /** True once a cluster has been saved or deleted. Without a cluster it makes a new one, which has no tools to tick yet. */
  open: (cluster?: Cluster, tools: readonly { ID: string; title: string }[] = []): Promise<boolean> =>
    dialogs.open(ClusterDialog, { cluster, tools }).result.then(
      () => true,
      () => false,
    ),
}
