import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import type { ZubRecord } from '@/core/zubs/records'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import CategorySheet from './CategorySheet.vue'

export const categoryManager = {
  /** Those whose categories the member may edit. Reactive. */
  zubs: (): ZubRecord[] =>
    user
      .getActiveZubs()
      .filter(
        ({ ID, products }) => products.includes('ideas') && rights.hasAccess(ID, 'ideaCategory', 'write'),
      ),

  /** Begins with that zub, if the member may edit it. True once something was saved. */
  async open(zubID?: number): Promise<boolean> {
    const sheet: DialogHandle<'success'> = dialogs.open(CategorySheet, {
      zubs: categoryManager.zubs(),
      zubId: zubID,
    })
    return (await unlessDismissed(sheet)) === 'success'
  },
}
