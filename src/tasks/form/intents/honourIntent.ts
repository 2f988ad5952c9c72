import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { t } from '@/i18n/lang'
import { toNumber } from '@/lib/wire'
import type { IntentInfos } from '@/shell/intents/quivoraIntent'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { announceChange } from '../../item/announceChange'
import type { TaskRecord } from '../../item/taskRecord'
import type { IntentLink } from './createIntents'

/** What the new item comes from, to be attached. An asset has a field of its own on a repair order. */
export const originOf = (infos: IntentInfos, type: string): object | undefined =>
  type === 'REPAIR' && 'assetID' in infos ? undefined : infos.subject

async function addTaskLink(link: IntentLink, item: TaskRecord): Promise<void> {
  const data = {
    ...link,
    taskGroupID: [link.taskGroupID, link.taskID].find(Boolean),
    linkedDayID: item.dayID,
    linkedTaskID: item.taskID,
    linkedTaskGroupID: item.taskGroupID,
  }
  try {
    ensureNotRefused(await ajax('tasks2/addTaskLink').post({ data }))
    // One of the two items opens meanwhile, and may have been read without the link.
    announceChange(item)
    announceChange({ taskID: toNumber(link.taskID), dayID: toNumber(link.dayID) })
  } catch {
    await unlessDismissed(
      confirmModal.open({
        headline: t('Failed to create link', 'tasks'),
        text: t(
          'The task was saved, but the task could not be linked to its origin. Please contact the support team.',
          'tasks',
        ),
        buttons: [{ id: 'close', text: t('Close', 'tasks') }],
        outlivesScreen: true,
      }),
    )
  }
}

/** Ties the saved item to the one that it was asked for. What is no task has no ID to be tied to. */
export function linkToOrigin({ link }: IntentInfos, item: TaskRecord): void {
  if (toNumber(link?.taskID)) void addTaskLink({ ...link }, item)
}
