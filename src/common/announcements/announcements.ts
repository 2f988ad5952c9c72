import { rememberPlace } from '@/core/navigation/rememberPlace'
import { rights } from '@/core/rights/rights'
import { user } from '@/core/session/user'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { lazyDialog } from '@/ui/lazy/lazyDialog'
import type { AnnouncedItem, AnnouncementRecord } from './announcementRecord'
import { announcementsApi } from './announcementsApi'

const AnnounceDialog = lazyDialog(() => import('./editor/AnnounceDialog.vue'))

/** Puts an existing item on the home page of its zub's members. */
export const announcements = {
  /** Reactive. */
  canAnnounce: ({ zubID }: Pick<AnnouncedItem, 'zubID'>): boolean =>
    user.hasProduct('announcements', zubID) && rights.hasAccess(zubID, 'announcement', 'edit'),

  /** Opens the editor, and resolves with the announcement if one was saved. Rejects when the server cannot be asked. */
  async announceItem(item: AnnouncedItem): Promise<AnnouncementRecord | undefined> {
    const type = item.itemType ?? item.type
    if (!type) return undefined
    const isThere = rememberPlace()
    const { isAnnounced: edit, isActive } = await announcementsApi.isAnnounced(item)
    // A late answer must not lay an editor over what the member has gone on to.
    if (!isThere()) return undefined
    const props = { type, item, edit, isActive }
    const dialog: DialogHandle<AnnouncementRecord | undefined> = dialogs.open(AnnounceDialog, props)
    return unlessDismissed(dialog)
  },
}
