import { useItemAction } from '@/common/item/useItemAction'
import { user } from '@/core/session/user'
import { secondTap } from '@/ui/gestures/secondTap'
import { isSameTask, type TaskActionRecord, type TaskRecord } from '../item/taskRecord'
import { tasksApi } from '../item/tasksApi'
import { confirmDiscardForAll, confirmIncompleteChecklist, discardsForAll } from './questions'
import { settleDoubt, statusAction, type ActionOutcome } from './statusAction'

interface StatusActionHost {
  /** What has to reach the server first. */
  prepare?: () => Promise<unknown>
  hasOpenQuests: (item: TaskRecord) => boolean
  /** Without the action where nobody can say whether it has arrived: the item is as the server has it now. */
  changed: (item: TaskRecord, action?: TaskActionRecord) => unknown
  /** The member has been told of the failure. */
  failed: (status: 'invalid' | 'failed') => unknown
}

interface SeenItem {
  status: 'seen'
  item: TaskRecord
}

/** Runs the status actions of an item, with the questions that come before them. Never rejects. */
export function useStatusAction({ prepare, hasOpenQuests, changed, failed }: StatusActionHost) {
  const { run } = useItemAction({
    async ask({ item, action }: { item: TaskRecord; action: TaskActionRecord }) {
      await prepare?.()
      if (action.action === 'do' && hasOpenQuests(item)) return confirmIncompleteChecklist()
      return !discardsForAll(item, action, user.get().ID) || confirmDiscardForAll()
    },
    send: ({ item, action }): Promise<ActionOutcome | SeenItem> => statusAction(item, action),
    async findOut({ item, action }): Promise<SeenItem | undefined> {
      const { event } = await tasksApi.detail(item, { background: true })
      settleDoubt(item, action)
      return isSameTask(event, item) ? { status: 'seen', item: event } : undefined
    },
    after({ action }, outcome) {
      // In a list the button changes, or another row moves up to where the finger is.
      void secondTap.keepOut()
      if (outcome.status === 'seen') return changed(outcome.item)
      if (outcome.status === 'changed') return changed(outcome.item, action)
      return outcome.status === 'cancelled' || failed(outcome.status)
    },
  })
  return (item: TaskRecord, action: TaskActionRecord): Promise<boolean> => run({ item, action })
}
