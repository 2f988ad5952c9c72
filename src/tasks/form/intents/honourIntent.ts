import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { t } from '@/i18n/lang'
import { isRecord, toNumber } from '@/lib/wire'
import type { IntentInfos, IntentResult } from '@/shell/intents/quivoraIntent'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import type { IntentLink } from './createIntents'

/** What the new item comes from, to be attached. An asset has a field of its own on a repair order. */
export const originOf = (infos: IntentInfos, type: string): object | undefined =>
  type === 'REPAIR' && 'assetID' in infos ? undefined : infos.subject

/** Ties the saved item to the one that it was asked for. What is no task has no ID to be tied to. */
export async function linkToOrigin(link: IntentLink, answer: IntentResult): Promise<void> {
  if (!toNumber(link.taskID) || !('event' in answer) || !isRecord(answer.event)) return
  const { dayID, taskID, taskGroupID } = answer.event
  const data = {
    ...link,
    taskGroupID: [link.taskGroupID, link.taskID].find(Boolean),
    linkedDayID: dayID,
    linkedTaskID: taskID,
    linkedTaskGroupID: taskGroupID,
  }
  try {
    ensureNotRefused(await ajax('tasks2/addTaskLink').post({ data }))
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
