/*
 * Splits one mixed wire list into member and group IDs: whatever is not marked as a group counts
 * as a member, and order and duplicates stay as they came.
 */
import { toNumber, type WireNumber } from '@/lib/wire'

/** The members and groups for which a chat was made. */
export interface ChatRecipients {
  userIDs: number[]
  groupIDs: number[]
}

export interface WireRecipient {
  objType: string
  objID: WireNumber
}

export function toChatRecipients(list: readonly WireRecipient[]): ChatRecipients {
  const idsOf = (isWanted: (entry: WireRecipient) => boolean) =>
    list.filter(isWanted).map(({ objID }) => toNumber(objID))
  return {
    userIDs: idsOf(({ objType }) => objType !== 'group'),
    groupIDs: idsOf(({ objType }) => objType === 'group'),
  }
}
