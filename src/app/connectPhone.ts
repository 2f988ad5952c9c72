import { nfcListener } from '@/core/nfc/nfcListener'
import { followDeepLinks } from '@/core/push/deepLinks'
import { pushService } from '@/core/push/pushService'
import { appLock } from '@/lib/appLock'
import { rootBus } from '@/lib/rootBus'
import { onInit } from '@/platform/onInit'
import { openAction } from '@/shell/items/openAction'
import { openActivity } from '@/shell/items/openActivity'
import { notifications } from '@/shell/notifications/notifications'

function startPush(): void {
  pushService.start({
    open(target) {
      if ('item' in target) appLock.afterwards(() => void openActivity(target.item))
      else void openAction(target.actionID)
    },
    reloadNotifications: () => void notifications.loadFirstPage(),
  })
  rootBus.on('notificationChange', () => pushService.updateBadge(notifications.getBadgeNumber()))
}

/** Lets pushes, NFC tags and links from other apps lead to screens. */
export function connectPhone(): void {
  onInit.ready(startPush)
  nfcListener.start()
  followDeepLinks((actionID) => void openAction(actionID, true))
}
