/*
 * Prepares an item's recipients for display, with the reminder each can be sent, and tells which
 * completion and status rules apply. Inactive recipients are left out, except the member.
 */
import { user } from '@/core/session/user'
import type { TaskView } from '../../item/extendInfos'
import { getUserActions } from '../../item/offeredActions'
import { showsChangeStatus } from '../itemFacts'
import type { TasksDetailCtrl } from '../useTasksDetailCtrl'

export type RecipientRow = ReturnType<typeof recipientRows>[number]

/** How far each recipient has come. */
export const recipientRows = (item: TaskView, { reminded }: TasksDetailCtrl) =>
  item.recipients
    .filter(({ stateString, recipientID }) => stateString !== 'inactive' || recipientID === user.get().ID)
    .map((recipient) => ({
      ...recipient,
      remind: getUserActions(item, recipient.recipientID).find(({ action }) => action === 'remind'),
      isReminded: reminded.has(recipient.recipientID),
    }))

/**
 * A single recipient does not count, even with 'all': 1 gives false, 2 gives true.
 */
export const isEachAlone = ({ options, totalRecipients }: TaskView): boolean =>
  options.finishType === 'all' && totalRecipients > 1

/**
 * Administration is judged for the item's own zubID.
 */
export const mayChangeStatus = (item: TaskView): boolean =>
  showsChangeStatus(item, user.get().ID, user.getUserIsAdmin(user.get(), item.zubID))
