import { rootBus } from '@/lib/rootBus'
import { initSession } from '../initSession'
import { userCore } from '../userCore'

declare module '@/lib/rootBus' {
  interface AppEvents {
    /** Members, groups or zubs have changed on the server and were read again: drop what was built from them. */
    baseDataRefreshed: []
  }
}

/** Hints that come right after a login are about data that the login has just read. */
const QUIET_AFTER_LOGIN_MS = 15_000

let isRunning = false

async function refresh(keys: string[]): Promise<void> {
  if (!keys.includes('baseData') || isRunning || !userCore.isLoggedIn()) return
  isRunning = true
  try {
    await initSession(userCore.get(), { fresh: true })
    rootBus.emit('baseDataRefreshed')
  } catch {
    // What is held stays, and the next hint tries again.
  } finally {
    isRunning = false
  }
}

/** To be called once the member is logged in. */
export function followBaseDataHints(): void {
  setTimeout(() => rootBus.on('cacheUpdated', (keys) => void refresh(keys)), QUIET_AFTER_LOGIN_MS)
}
