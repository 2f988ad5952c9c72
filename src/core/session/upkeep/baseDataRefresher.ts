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

/** Assembles the session anew, for the member as the server knows them now. What is sent from now on is for their home. */
async function refresh(member: UserRecord): Promise<void> {
  if (isRunning || !userCore.isLoggedIn()) return
  isRunning = true
  const { homezubID } = userCore.get()
  ajax.setCurrentZub(member.homezubID)
  try {
    await initSession(member, { fresh: true })
    rootBus.emit('baseDataRefreshed')
    if (member.homezubID !== homezubID) rootBus.emit('readAnew', 'outdated')
  } catch {
    // What is held stays, and the next hint or refusal tries again.
    if (userCore.isLoggedIn()) ajax.setCurrentZub(userCore.get().homezubID)
  } finally {
    isRunning = false
  }
}

/** Whether another hotel has become the member's home. */
export function followHome(user: SessionAnswer['user']): boolean {
  if (!isMember(user)) return false
  const [member, known] = [toUser(user), userCore.get()]
  if (member.ID !== known.ID || member.homezubID === known.homezubID) return false
  void refresh(member)
  return true
}

/** To be called once the member is logged in. */
export function followBaseDataHints(): void {
  const follow = (keys: string[]) => {
    if (keys.includes('baseData')) readMember(userCore.get()).then(refresh, () => undefined)
  }
  setTimeout(() => rootBus.on('cacheUpdated', follow), QUIET_AFTER_LOGIN_MS)
}
