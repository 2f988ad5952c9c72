import { ajax } from '@/core/http/ajax'
import { toUser, type UserRecord } from '@/core/members/records'
import { rootBus } from '@/lib/rootBus'
import { initSession } from '../initSession'
import { readMember } from '../memberAfter'
import { isMember, type SessionAnswer } from '../sessionInfo'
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

/** Assembles the session anew, for the member as the server knows them now. */
async function refresh(read: () => Promise<UserRecord> | UserRecord): Promise<void> {
  if (isRunning || !userCore.isLoggedIn()) return
  isRunning = true
  try {
    const [{ homezubID }, member] = [userCore.get(), await read()]
    ajax.setCurrentZub(member.homezubID)
    await initSession(member, { fresh: true })
    rootBus.emit('baseDataRefreshed')
    if (member.homezubID !== homezubID) rootBus.emit('readAnew', 'outdated')
  } catch {
    // What is held stays, and the next hint tries again.
  } finally {
    isRunning = false
  }
}

/** Another hotel may have become the member's home. Whatever is sent for the former one may be refused. */
export async function followHome(user: SessionAnswer['user']): Promise<void> {
  if (!isMember(user)) return
  const [member, known] = [toUser(user), userCore.get()]
  if (member.ID === known.ID && member.homezubID !== known.homezubID) await refresh(() => member)
}

/** To be called once the member is logged in. */
export function followBaseDataHints(): void {
  const follow = (keys: string[]) => {
    if (keys.includes('baseData')) void refresh(() => readMember(userCore.get()))
  }
  setTimeout(() => rootBus.on('cacheUpdated', follow), QUIET_AFTER_LOGIN_MS)
}
