import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { rootBus } from '@/lib/rootBus'

/** By the place in the store in which their entries wait. */
const queues = {
  messageQueue: async () => (await import('@/chat/conversation/queue/messageQueue')).messageQueue.start(),
  checklistAnswers: async () => (await import('@/tasks/checklist/engine/answerQueue')).answerQueue.start(),
}

async function startLeft(): Promise<void> {
  const store = localStorageCache(String(userCore.get().ID))
  for (const [key, start] of Object.entries(queues)) {
    const left = await store.getItem(key)
    if (left && left !== '[]') void start()
  }
}

/** What an earlier run of the app could not send goes out after the login, whether or not its screen is opened. */
export function startUnsent(): void {
  rootBus.once('loginComplete', () => void startLeft())
}
