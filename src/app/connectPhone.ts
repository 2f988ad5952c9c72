import { appHistory } from '@/core/navigation/appHistory'
import { nfcListener } from '@/core/nfc/nfcListener'
import { followDeepLinks } from '@/core/push/deepLinks'
import { pushService } from '@/core/push/pushService'
import type { PushTarget } from '@/core/push/pushTarget'
import { appLock } from '@/lib/appLock'
import { rootBus } from '@/lib/rootBus'
import { onInit } from '@/platform/onInit'
import { openAction } from '@/shell/items/openAction'
import { openActivity } from '@/shell/items/openActivity'
import { notifications } from '@/shell/notifications/notifications'

async function openTapped(target: PushTarget): Promise<void> {
  if ('item' in target) {
    await appLock.gone()
    await openActivity(target.item)
  } else await openAction(target.actionID)
  // Right after a login it may have overtaken the home screen, and there would be no way back.
  appHistory.ensureWayBack()
}

function startPush(): void {
  pushService.start({
    open: (target) => void openTapped(target),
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
