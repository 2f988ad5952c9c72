import { computed, ref } from 'vue'
import { rootBus } from '@/lib/rootBus'
import { network } from '@/platform/network'

declare module '@/lib/rootBus' {
  interface AppEvents {
    /** Raised only when it changes: whoever waits for the network tries again at once. */
    online: [isOnline: boolean]
  }
}

/** The phone's own word comes only after the start's first requests. */
const hasNetwork = ref(navigator.onLine)
const isServerReached = ref(hasNetwork.value)

/** Whether a request may leave the phone: it has a network, or an answer has shown that it has one all the same. Reactive. */
export const isOnline = (): boolean => hasNetwork.value || isServerReached.value

/** What screens show: it also follows an unreachable server, and ends with the first answer that gets through. */
export const is_offline = computed(() => !isServerReached.value)

/** When the connection was last found lost. */
let lostAt = 0

function tell(isOnline: boolean): void {
  isServerReached.value = isOnline
  if (!isOnline) lostAt = performance.now()
  rootBus.emit('online', isOnline)
}

/** What has become of a request. Most answers are no news. */
export function noteServerReached(isReached: boolean): void {
  if (isReached !== isServerReached.value) tell(isReached)
}

/** Without a network, the answer to what was sent before that says nothing of what is sent now. */
export function noteAnswer(sentAt: number): void {
  if (hasNetwork.value || sentAt > lostAt) noteServerReached(true)
}

/** A phone that knows of no network may be wrong, and then loses it without a word. */
export function noteNoAnswer(): void {
  if (!hasNetwork.value) noteServerReached(false)
}

function updateConnection(connected: boolean): void {
  if (connected === hasNetwork.value) return
  hasNetwork.value = connected
  tell(connected)
}

export function setUpWaitForConnection(): void {
  network.watch(updateConnection)
}
