import { useActionFailure, useItemSteps } from '@/common/item/useItemAction'
import { useAction } from '@/core/errors/useAction'
import { user } from '@/core/session/user'
import { disableNotifications } from '@/shell/items/itemRead'
import { secondTap } from '@/ui/gestures/secondTap'
import { keyOf, type TaskActionRecord, type TaskRecord } from '../item/taskRecord'
import { confirmDiscardForAll, confirmIncompleteChecklist, discardsForAll } from './questions'
import type { ActionResult, AskForResult } from '../result/actionResult'
import { runningAction, statusAction } from './statusAction'

interface StatusActionHost {
  hasOpenQuests: (item: TaskRecord) => boolean
  changed: (item: TaskRecord, action: TaskActionRecord) => unknown
}

/** The dialog brings the editor and the pickers with it, so it is loaded on first use. */
const askForResult: AskForResult = async (item, action, send) => {
  const { taskResultModal } = await import('../result/taskResultModal')
  return taskResultModal(item, action, send)
}

const needsInput = ({ needsResult, additionalFields }: TaskActionRecord) =>
  needsResult || additionalFields.length > 0

/** Runs the status actions of an item, with the questions that come before them. Never rejects. */
export function useStatusAction({ hasOpenQuests, changed }: StatusActionHost) {
  const perform = useItemSteps()

  async function mayGoOn(item: TaskRecord, action: TaskActionRecord): Promise<boolean> {
    if (action.action === 'do' && hasOpenQuests(item)) return confirmIncompleteChecklist()
    return !discardsForAll(item, action, user.get().ID) || confirmDiscardForAll()
  }

  async function send(item: TaskRecord, action: TaskActionRecord, result: ActionResult): Promise<boolean> {
    if (runningAction(item)) return false
    return perform(
      {
        send: () => statusAction(item, action, result),
        after(_, now) {
          // In a list the button changes, or another row moves up to where the finger is.
          void secondTap.keepOut()
          disableNotifications('tmEvent', { ...keyOf(now), eventID: now.eventID })
          return changed(now, action)
        },
      },
      item,
    )
  }

  const { run } = useAction(async (item: TaskRecord, action: TaskActionRecord) => {
    if (!(await mayGoOn(item, action))) return
    if (needsInput(action)) await askForResult(item, action, (result) => send(item, action, result))
    else await send(item, action, {})
  }, useActionFailure())
  return run
}
