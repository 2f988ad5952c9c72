import { isRecord, parseId } from '@/lib/wire'
import type { ChatRecipients } from '../core/recipients'

const NOBODY: ChatRecipients = { userIDs: [], groupIDs: [] }

/** The people chosen for a new group travel in the address from one step to the next. */
export const writeRecipients = ({ userIDs, groupIDs }: ChatRecipients): string =>
  JSON.stringify({ userIDs, groupIDs })

/** Anybody can write an address: whatever is no list of IDs counts as nobody. */
export function readRecipients(text: string | undefined): ChatRecipients {
  const idsOf = (list: unknown) => (Array.isArray(list) ? list.flatMap((ID) => parseId(ID) ?? []) : [])
  try {
    const value: unknown = JSON.parse(text ?? '')
    return isRecord(value) ? { userIDs: idsOf(value.userIDs), groupIDs: idsOf(value.groupIDs) } : NOBODY
  } catch {
    return NOBODY
  }
}
