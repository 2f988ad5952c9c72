import { computed, ref } from 'vue'
import { rootBus } from '@/lib/rootBus'
import { network } from '@/platform/network'

declare module '@/lib/rootBus' {
  interface AppEvents {
    online: [isOnline: boolean]
  }
}

/** The phone's own word comes only after the start's first requests. */
const hasNetwork = ref(navigator.onLine)
const lastNews = ref(hasNetwork.value)

/** Whether the device has a network. Reactive. */
export const isOnline = (): boolean => hasNetwork.value

/** What screens show: it also follows an unreachable server, and ends with the first answer that gets through. */
export const is_offline = computed(() => !lastNews.value)

function updateConnection(connected: boolean): void {
  if (connected === hasNetwork.value) return
  hasNetwork.value = connected
  rootBus.emit('online', connected)
}

export function setUpWaitForConnection(): void {
  rootBus.on('online', (online) => (lastNews.value = online))
  network.watch(updateConnection)
}
