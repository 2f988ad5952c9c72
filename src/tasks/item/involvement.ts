import { user } from '@/core/session/user'
import { zubs } from '@/core/zubs/zubs'
import type { RecipientSet } from '@/shell/recipients/recipientSet'
import type { ChecklistRole } from '../checklist/records'
import type { TaskRecord } from './taskRecord'

/** Whether the set names the member or one of their groups. */
export function userIsInRecipients(set: RecipientSet): boolean {
  const { ID } = user.get()
  return set.user.includes(ID) || zubs.getUser2Groups(ID).some((groupID) => set.group.includes(groupID))
}

export function getCommentApiSubject({ taskID, dayID, zubID, type, previousReadTime }: TaskRecord) {
  return { taskID, dayID, zubID, type, previousReadTime }
}

/** Who has which roles on the item's checklist, by member ID. Without an item the member is writing a new one. */
export function getChecklistRecipients(item?: TaskRecord): Record<number, { roles: ChecklistRole[] }> {
  const { ID } = user.get()
  const recipients: Record<number, { roles: ChecklistRole[] }> = {}
  for (const { recipientID, stateString } of item?.recipients ?? []) {
    recipients[recipientID] = { roles: stateString === 'inactive' ? [] : ['recipient'] }
  }
  const { roles } = (recipients[ID] ??= { roles: [] })
  if (item?.createrID === ID) roles.push('creater')
  if (!item || item.rights?.edit) roles.push('admin')
  return recipients
}
