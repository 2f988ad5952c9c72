/*
 * Runs an item's status actions from the detail. An action is first prepared, which sends queued
 * answers and asks what has to be confirmed, then it is either handed to the form or sent, and the
 * outcome is applied to the item. The picker and the actions of a single recipient end in the same
 * statusActionDetail. The reminded members and the isPreparing flag are shared by all of these
 * ways.
 */
import { shallowReactive } from 'vue'
import { errorHandler } from '@/core/errors/errorHandler'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { listPicker } from '@/platform/listPicker'
import { alert } from '@/shell/screen/alert'
import { openMenu } from '@/ui/dialogs/sheets'
import { lookOf } from '../../actions/actionLooks'
import { confirmDiscardForAll, confirmIncompleteChecklist, discardsForAll } from '../../actions/questions'
import { statusAction } from '../../actions/statusAction'
import { loadExtraItemDetailByType } from '../../item/listingDetails'
import type { TaskActionRecord, TaskRecipient, TaskRecord } from '../../item/taskRecord'
import type { ChecklistHost } from '../checklist/useChecklistHost'
import type { TaskItem } from '../useTaskItem'

interface Screen {
  checklist: ChecklistHost
  reloadItem: () => Promise<void>
  edit: () => Promise<void>
}

/** Runs the item's status actions, with the questions that come before them. */
export function useStatusActions({ item, applyItem }: TaskItem, { checklist, reloadItem, edit }: Screen) {
  /** The members who were reminded during this visit. */
  const reminded = shallowReactive(new Set<TaskActionRecord['userID']>())
  // Set while the queue is sent and the question is open. An action started in that time is
  // dropped, so no second question appears over the first.
  let isPreparing = false

  function isConfirmed(current: TaskRecord, action: TaskActionRecord): Promise<boolean> | true {
    // With open quests this is the only question; whether the action discards something for all is
    // then not asked.
    if (action.action === 'do' && checklist.clApi.value?.getOpenQuests().length)
      return confirmIncompleteChecklist()
    return !discardsForAll(current, action, user.get().ID) || confirmDiscardForAll()
  }

  /** Whether the action may go ahead: no answer is left in the queue, and the member has said so where asked. */
  async function prepare(current: TaskRecord, action: TaskActionRecord): Promise<boolean> {
    // Set before the first await, so a second call in the same moment already finds it.
    isPreparing = true
    try {
      // Has to come before the question, since the open quests are counted there and answers from
      // the queue should be in by then.
      await checklist.sendQueue()
      // The await matters: without it a rejected question would get past the catch, and the flag
      // would be cleared while the question is still open.
      return await isConfirmed(current, action)
    } catch (failure) {
      errorHandler.errorMessage(failure)
      return false
    } finally {
      isPreparing = false
    }
  }

  /** For an action of any list, "global" included. Never rejects. */
  async function statusActionDetail(action: TaskActionRecord): Promise<void> {
    // Held on to, so that the question and the action concern the same record even if the item is
    // replaced in between.
    const current = item.value
    if (!current || isPreparing || !(await prepare(current, action))) return
    // This action is not sent at all: the changes are made in the form.
    if (action.action === 'dispatchWithChanges') return edit()

    const outcome = await statusAction(current, action)
    // After a cancelled action nothing has changed. Any other outcome leaves the item's state in
    // doubt, so it is read again.
    if (outcome.status !== 'changed') return outcome.status === 'cancelled' ? undefined : reloadItem()
    applyItem(outcome.item)
    if (action.action === 'remind') reminded.add(action.userID)
    // Takes the recipients from the outcome, not from the record held before the action.
    if (action.action === 'remindAll') outcome.item.recipients.forEach((one) => reminded.add(one.recipientID))
  }

  async function openChangeStatusListpicker(actions: readonly TaskActionRecord[]): Promise<void> {
    // Once member 5 has been reminded, the reminder for 5 is no longer offered, while one for
    // member 6 still is.
    const offered = actions.filter(({ action, userID }) => action !== 'remind' || !reminded.has(userID))
    if (!offered.length) return alert(t('No action available to you', 'tasks'))

    const title = t('Change status', 'tasks')
    // Without the platform's picker the same actions open as a menu, where each row starts its own
    // action.
    if (!listPicker.isAvailable) {
      const rows = offered.map((one) => ({
        label: one.text,
        ...lookOf(one),
        run: () => statusActionDetail(one),
      }))
      return openMenu(rows, { title })
    }
    const items = offered.map((value) => ({ text: value.text, value }))
    const chosen = await listPicker.pick({ title, items, cancelLabel: t('Cancel', 'checklist') })
    if (chosen) await statusActionDetail(chosen)
  }

  /** Rejects when the recipient's actions cannot be read. */
  async function changeStatusOf(recipient: TaskRecipient): Promise<void> {
    if (!item.value) return
    const { recipients } = await loadExtraItemDetailByType(item.value, 'recipientActions', recipient)
    const loaded = recipients.find(({ recipientID }) => recipientID === recipient.recipientID)
    // A recipient who is not in the answer has no actions, which ends in the notice that none is
    // available.
    await openChangeStatusListpicker(loaded?.actions ?? [])
  }

  return { reminded, statusActionDetail, openChangeStatusListpicker, changeStatusOf }
}
