import type { FollowingStep } from '@/common/unsent/followingSteps'
import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { unlessRefused } from '@/core/http/refusals'
import { t } from '@/i18n/lang'
import { isRecord, toNumber } from '@/lib/wire'
import type { IntentInfos } from '@/shell/intents/quivoraIntent'
import { confirmModal } from '@/ui/dialogs/confirmModal'
import { tasksApi } from '../../item/tasksApi'
import type { IntentLink } from './createIntents'

/**
 * What the new item comes from, to be attached. An asset has a field of its own on a repair order, but for a checklist's point
 * that only says which one it is about.
 */
export const originOf = (infos: IntentInfos, type: string): object | undefined =>
  type === 'REPAIR' && 'assetID' in infos && !infos.askedBy ? undefined : infos.subject

/** Ties the saved item to the one that it was asked for. What is no task has no ID to be tied to. */
export const linkToOrigin: FollowingStep<IntentLink> = {
  async run(link, answer, isAgain) {
    if (!toNumber(link.taskID) || !('event' in answer) || !isRecord(answer.event)) return
    const { dayID, taskID, taskGroupID } = answer.event
    if (isAgain) {
      const saved = { taskID: toNumber(taskID), dayID: toNumber(dayID) }
      const now = await unlessRefused(tasksApi.detail(saved, { background: true }))
      if (!now || now.event.links.origin.some((origin) => origin.taskID === toNumber(link.taskID))) return
    }
    const data = {
      ...link,
      taskGroupID: [link.taskGroupID, link.taskID].find(Boolean),
      linkedDayID: dayID,
      linkedTaskID: taskID,
      linkedTaskGroupID: taskGroupID,
    }
    ensureNotRefused(await ajax('tasks2/addTaskLink').post({ data }))
  },

  tellRefusal: () =>
    confirmModal.open({
      headline: t('Failed to create link', 'tasks'),
      text: t(
        'The task was saved, but the task could not be linked to its origin. Please contact the support team.',
        'tasks',
      ),
      buttons: [{ id: 'close', text: t('Close', 'tasks') }],
      outlivesScreen: true,
    }),
}
