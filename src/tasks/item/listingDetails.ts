import { unlessRefused } from '@/core/http/refusals'
import { toList } from '@/lib/wire'
import { toRecipientSet } from '@/shell/recipients/recipientSet'
import { getUserActions } from './offeredActions'
import type { TaskRecipient, TaskRecord } from './taskRecord'
import { tasksApi, type DetailType } from './tasksApi'
import { toActions, toRecipient, toRights } from './toTask'

function isTypeDetailAlreadyLoaded(item: TaskRecord, type: DetailType, recipient?: TaskRecipient): boolean {
  if (type === 'recipients') return item.recipients.length > 0
  return (type === 'recipientActions' ? recipient?.actions : item[type]) !== undefined
}

/** The item with a part that listings may leave out; the item itself when the part is there already. */
export async function loadExtraItemDetailByType(
  item: TaskRecord,
  type: DetailType,
  recipient?: TaskRecipient,
): Promise<TaskRecord> {
  if (isTypeDetailAlreadyLoaded(item, type, recipient)) return item
  const answer = await tasksApi.listingDetails(item, type, recipient?.recipientID ?? null)
  const actions = toActions(answer.actions ?? {})
  switch (type) {
    case 'actions':
      return { ...item, actions }
    case 'rights':
      return { ...item, rights: toRights(answer.rights ?? {}) }
    case 'recipients':
      return {
        ...item,
        recipients: toList(answer.recipients).map(toRecipient),
        realRecipients: toRecipientSet(answer.realRecipients ?? {}),
      }
    case 'recipientActions':
      return {
        ...item,
        recipients: item.recipients.map((entry) =>
          entry.recipientID === recipient?.recipientID
            ? { ...entry, actions: getUserActions({ actions }, entry.recipientID) }
            : entry,
        ),
      }
  }
}

/** The item with its actions, which any answer may leave out. A refusal says that this member has none. */
export const withActions = async (item: TaskRecord): Promise<TaskRecord> =>
  (await unlessRefused(loadExtraItemDetailByType(item, 'actions'))) ?? { ...item, actions: { elements: {} } }
