import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { rootBus } from '@/lib/rootBus'

async function sendLeftMessages(): Promise<void> {
  const left = await localStorageCache(String(userCore.get().ID)).getItem('messageQueue')
  if (!left || left === '[]') return
  const { messageQueue } = await import('./conversation/queue/messageQueue')
  messageQueue.start()
}

/** What an earlier run of the app could not send goes out now, whether or not a chat is opened. */
export function startUnsentMessages(): void {
  rootBus.once('loginComplete', () => void sendLeftMessages())
}
