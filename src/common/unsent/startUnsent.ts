import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { rootBus } from '@/lib/rootBus'

async function sendLeft(key: string, send: () => Promise<void>): Promise<void> {
  const left = await localStorageCache(String(userCore.get().ID)).getItem(key)
  if (left && left !== '[]') await send()
}

/** What an earlier run of the app could not send goes out after the login, whether or not its screen is opened. */
export function startUnsent(key: string, send: () => Promise<void>): void {
  rootBus.once('loginComplete', () => void sendLeft(key, send))
}
