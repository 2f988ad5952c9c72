import { webStorage } from '@/core/store/webStorage'
import type { UserRecord } from '@/core/members/records'

const MESSAGE_KEY = 'message'

/** Tells the other open pages of this origin, through a storage event. False when the storage refuses. */
export function message_broadcast(message: { command: 'login'; user: UserRecord }): boolean {
  try {
    webStorage.setItem(MESSAGE_KEY, JSON.stringify(message))
    webStorage.removeItem(MESSAGE_KEY)
    return true
  } catch {
    return false
  }
}
