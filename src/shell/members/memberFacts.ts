import { user } from '@/core/session/user'
import type { ZubRecord } from '@/core/zubs/records'
import { zubs } from '@/core/zubs/zubs'
import { toNumber, type WireNumber } from '@/lib/wire'

/** Whether that is the member who is logged in. */
export function isUser(userID: WireNumber | null | undefined): boolean {
  return toNumber(userID) > 0 && toNumber(userID) === user.get().ID
}

/** Of a home zub that the current member is not in, only the name is known. */
export function getUserHomeZub(
  userID: number | null | undefined,
): Pick<ZubRecord, 'name'> & Partial<ZubRecord> {
  const ID = userID && zubs.getUser(userID)?.homezubID
  return ID ? (zubs.get()[ID] ?? { ID, name: zubs.getName(ID) }) : { name: '' }
}
