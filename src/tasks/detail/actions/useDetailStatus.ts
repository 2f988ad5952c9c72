import { shallowReactive } from 'vue'
import { useAction } from '@/core/errors/useAction'
import { rememberPlace } from '@/core/navigation/rememberPlace'
import { t } from '@/i18n/lang'
import { listPicker } from '@/platform/listPicker'
import { alert } from '@/shell/screen/alert'
import { openMenu } from '@/ui/dialogs/sheets'
import { lookOf } from '../../actions/actionLooks'
import { useStatusChange } from '../../actions/useStatusChange'
import { loadExtraItemDetailByType } from '../../item/listingDetails'
import type { TaskActionRecord, TaskRecipient } from '../../item/taskRecord'
import type { ChecklistHost } from '../checklist/useChecklistHost'
import type { TaskItem } from '../useTaskItem'

interface Screen {
  checklist: ChecklistHost
  edit: () => Promise<void>
}

/** Runs the item's status actions, with the questions that come before them. */
export function useDetailStatus({ item, applyItem }: TaskItem, { checklist, edit }: Screen) {
  /** The members who were reminded during this visit. */
  const reminded = shallowReactive(new Set<TaskActionRecord['userID']>())

  const send = useStatusChange({
    show: applyItem,
    isPage: true,
    hasOpenQuests: () => checklist.clApi.value && checklist.clApi.value.getOpenQuests().length > 0,
    changed(changed, action) {
      // A reminder changes no actions. Without them, the next one to remind would be out of sight until they are read.
      const isReminder = ['remind', 'remindAll'].includes(action.action)
      applyItem(isReminder ? { ...changed, actions: item.value?.actions } : changed)
      if (action.action === 'remind') reminded.add(action.userID)
      if (action.action === 'remindAll') changed.recipients.forEach((one) => reminded.add(one.recipientID))
    },
  })
  const editing = useAction(async () => {
    const isThere = rememberPlace()
    await checklist.sendQueue()
    if (isThere()) await edit()
  })

  async function start(action: TaskActionRecord): Promise<void> {
    const unfinished = action.action === 'do' && checklist.clApi.value?.getUnfinishedUpload()
    if (unfinished) await unfinished.notReadyAlert(() => changeStatus(action))
    else if (action.action === 'dispatchWithChanges') await editing.run()
    else if (item.value) await send(item.value, action)
  }
  /** For an action of any list, "global" included. Never rejects. */
  const changeStatus = (action: TaskActionRecord) => checklist.inPlaceOfQuestion(() => start(action))

  /** Settles with the choice: those of the next recipient can be opened while it is sent. */
  async function openChangeStatusListpicker(actions: readonly TaskActionRecord[]): Promise<void> {
    const offered = actions.filter(({ action, userID }) => action !== 'remind' || !reminded.has(userID))
    if (!offered.length) return alert(t('No action available to you', 'tasks'))

    const title = t('Change status', 'tasks')
    if (!listPicker.isAvailable) {
      const rows = offered.map((one) => ({
        label: one.text,
        ...lookOf(one),
        run: () => void changeStatus(one),
      }))
      return openMenu(rows, { title })
    }
    const items = offered.map((value) => ({ text: value.text, value }))
    const chosen = await listPicker.pick({ title, items, cancelLabel: t('Cancel', 'checklist') })
    if (chosen) void changeStatus(chosen)
  }

  /** Rejects when the recipient's actions cannot be read. */
  async function changeStatusOf(recipient: TaskRecipient): Promise<void> {
    if (!item.value) return
    const isThere = rememberPlace()
    const { recipients } = await loadExtraItemDetailByType(item.value, 'recipientActions', recipient)
    const loaded = recipients.find(({ recipientID }) => recipientID === recipient.recipientID)
    if (isThere()) await openChangeStatusListpicker(loaded?.actions ?? [])
  }

  return { reminded, changeStatus, openChangeStatusListpicker, changeStatusOf }
}
