import { rootBus } from '@/lib/rootBus'
import { notifications } from './notifications'

declare module '@/lib/rootBus' {
  interface AppEvents {
    notificationReceived: []
  }
}

/** The server needs a moment before a notification that it announced is in the list. */
const ARRIVAL_DELAY_MS = 3000

export function startNotifications(): void {
  rootBus.on('loginComplete', () => void notifications.reload())
  rootBus.on('readAnew', () => void notifications.reload())
  rootBus.on('logoutComplete', () => notifications.clear())
  rootBus.on('itemRead', (item) => notifications.removeRead(item))
  rootBus.on('notificationReceived', () =>
    setTimeout(() => void notifications.loadFirstPage(), ARRIVAL_DELAY_MS),
  )
}
