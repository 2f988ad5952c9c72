import { nfcListener } from '@/core/nfc/nfcListener'
import { followDeepLinks } from '@/core/push/deepLinks'
import { pushService } from '@/core/push/pushService'
import { t } from '@/i18n/lang'
import { appLock } from '@/lib/appLock'
import { rootBus } from '@/lib/rootBus'
import type { WireNumber } from '@/lib/wire'
import { onInit } from '@/platform/onInit'
import { openAction, openActivity } from '@/shell/items/openActivity'
import { notifications } from '@/shell/notifications/notifications'
import { toast } from '@/ui/toast/toast'

function followAction(actionID: WireNumber, safe: boolean): void {
  appLock.afterwards(() => {
    openAction(actionID, safe).catch(() =>
      toast.error(t('Something went wrong. Please try again.', 'mobileApp')),
    )
  })
}

function startPush(): void {
  pushService.start({
    open(target) {
      if ('item' in target) appLock.afterwards(() => void openActivity(target.item))
      else followAction(target.actionID, false)
    },
    reloadNotifications: () => void notifications.loadFirstPage(),
  })
  rootBus.on('notificationChange', () => pushService.updateBadge(notifications.getBadgeNumber()))
}

/** Lets pushes, NFC tags and links from other apps lead to screens. */
export function connectPhone(): void {
  onInit.ready(startPush)
  nfcListener.start()
  followDeepLinks((actionID) => followAction(actionID, true))
}
