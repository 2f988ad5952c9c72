/*
 * Connects the notification panel to the rest of the app: setting it up reloads the list, and an
 * opening activity, a change of the side navigation or a new path closes it.
 */
import { onScopeDispose, watch } from 'vue'
import { failureText } from '@/core/errors/errorHandler'
import { router } from '@/core/navigation/router'
import { rootBus } from '@/lib/rootBus'
import { dialogs } from '@/ui/dialogs/dialogs'
import { toast } from '@/ui/toast/toast'
import { sidenavOpen } from '../menu/sidenav'
import { notificationPanel } from './notificationPanel'
import type { NotificationRecord } from './notificationRecord'
import { notifications } from './notifications'
import { openNotification } from './openNotification'

export function useNotificationPanel() {
  // What the list has may be a minute old.
  void notifications.reload()
  const close = () => notificationPanel.close()
  rootBus.on('openingActivity', close)
  watch(() => sidenavOpen(), close)
  // `afterEach` returns the function that removes the hook, which therefore goes with the scope.
  onScopeDispose(
    router.afterEach((to, from) => {
      // A change of only the query or hash leaves the panel open.
      if (to.path !== from.path) close()
    }),
  )

  function open(entry: NotificationRecord): void {
    dialogs.dismissAll()
    // A tap while the panel is settling still dismisses dialogs, but opens nothing.
    if (!notificationPanel.isSettling) openNotification(entry)
  }

  async function deleteNotification(entry: NotificationRecord): Promise<void> {
    await notifications.hideNotification(entry).catch((failure: unknown) => toast.error(failureText(failure)))
  }

  async function goToAllNotifications(): Promise<void> {
    close()
    await router.push('/notifications')
  }

  return { open, deleteNotification, goToAllNotifications }
}
