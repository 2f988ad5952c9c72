import { shallowRef, watch, type Ref } from 'vue'
import { uploads } from '@/common/uploads/uploads'
import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { isRecord, parseId, toList } from '@/lib/wire'
import { alert } from '@/shell/screen/alert'
import { useAnswerGuard } from '../../checklist/answer/useAnswerGuard'
import type { ChecklistApi } from '../../checklist/engine/ChecklistApi'
import { itemOf } from '../../checklist/engine/answerQueue'
import { useCompletionOffer } from '../../checklist/useCompletionOffer'
import type { RespondReply } from '../../checklist/wire'
import { getChecklistApi } from '../../item/itemChecklist'
import { isOffered } from '../../item/offeredActions'
import type { TaskActionRecord, TaskRecord } from '../../item/taskRecord'
import { toAction } from '../../item/toTask'
import type { WireAction } from '../../item/wireTask'

interface ChecklistOwner {
  reloadItem: () => Promise<void>
  /** Runs the action that the member has agreed to after the last answer. */
  complete: (action: TaskActionRecord) => Promise<unknown>
}

export type ChecklistHost = ReturnType<typeof useChecklistHost>

const isAction = (entry: object): entry is WireAction => isRecord(entry) && typeof entry.action === 'string'

function firstActionOf({ actions }: RespondReply): TaskActionRecord | undefined {
  return Object.entries(actions ?? {}).flatMap(([owner, list]) =>
    toList(list)
      .filter(isAction)
      .map((action) => toAction(action, parseId(owner) ?? 'global')),
  )[0]
}

function interfaceOf(item: TaskRecord | undefined): ChecklistApi | undefined {
  if (!item) return undefined
  const uploadApi = uploads.getApi()
  uploadApi.setUploaded(item.attachements)
  return getChecklistApi({ item, uploadApi })
}

/** Where each recipient completes it for themselves, the others do not count. */
const completionsOf = ({ history = [], options }: TaskRecord) =>
  history.filter(
    ({ stateString, userID }) =>
      ['inEvaluation', 'done', 'discarded'].includes(stateString) &&
      (options.finishType !== 'all' || !userID || userID === user.get().ID),
  ).length

/** What the last answer has made possible. */
const unasked = new Map<string, TaskActionRecord>()

/** The item's checklist interface, made anew with each reading of the item without losing an answer. */
export function useChecklistHost(item: Readonly<Ref<TaskRecord | undefined>>, owner: ChecklistOwner) {
  const clApi = shallowRef<ChecklistApi>()

  const completion = useCompletionOffer({
    item: () => item.value && `${itemOf(item.value)} ${completionsOf(item.value)}`,
    unasked,
    readAnew: owner.reloadItem,
    isReady: (action) =>
      item.value !== undefined && isOffered(item.value, action) && !clApi.value?.getOpenQuests().length,
    question: () => ({
      headline: t('Complete task', 'tasks'),
      text: t('This checklist is completed. Should the task be marked as done?', 'tasks'),
      cancel: t('No', 'tasks'),
      confirm: t('Yes', 'tasks'),
    }),
    async complete(action) {
      if (action.needsResult) await alert(t('Please enter the result.', 'tasks'))
      await owner.complete(action)
    },
  })

  function onReply(reply: RespondReply): void {
    if (reply.info === 'taskStateChanged') void owner.reloadItem()
    if (reply.info !== 'checklistCompleted') return
    const action = firstActionOf(reply)
    if (action) void completion.offer(action)
  }

  watch(
    item,
    (current, _, onCleanup) => {
      const api = interfaceOf(current)
      api?.show(clApi.value)
      // A colleague may have removed it. Then its interface only tells what becomes of the last answers.
      clApi.value = api?.checklist.ID ? api : undefined
      if (!api) return
      onCleanup(api.hide)
      onCleanup(api.$on('respond', onReply))
      onCleanup(api.onOutdated(() => void owner.reloadItem()))
    },
    { flush: 'sync' },
  )

  const guard = useAnswerGuard()

  return {
    clApi,
    /** For an action of the member's own. */
    inPlaceOfQuestion: completion.inPlace,
    /** Rejects when an answer has to stay queued. */
    async sendQueue(): Promise<void> {
      if (clApi.value?.getFailedRequests().length) await clApi.value.retrySending()
    },
    /** For an item that is gone: what is typed there has nowhere to go, and is offered to be copied. */
    end(): void {
      completion.end()
      guard.unWatch()
      clApi.value?.end()
    },
  }
}
