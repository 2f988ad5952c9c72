import { errorHandler } from '@/core/errors/errorHandler'
import { dialogs } from '@/ui/dialogs/dialogs'
import type { DataTypeModule } from './records'

export const dataTypes = {
  /** Opens the manager, and resolves once it has been closed. */
  async open({ module }: { module: DataTypeModule }): Promise<void> {
    const manager = await import('./manager/DataTypesDialog.vue').catch(errorHandler.errorMessage)
    if (manager) await dialogs.open(manager.default, { module }).result.catch(() => undefined)
  },
}
