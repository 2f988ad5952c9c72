import { nextTick, onWatcherCleanup, shallowRef, watch } from 'vue'
import { qvFinishSetup } from '@/common/housekeeping/qvFinishSetup'
import { toFlag, toList } from '@/lib/wire'
import { whenItemGoes } from '@/shell/detail/whenItemGoes'
import { checklists } from '@/tasks/checklist/checklists'
import type { ChecklistApi } from '@/tasks/checklist/engine/ChecklistApi'
import type { RespondReply } from '@/tasks/checklist/wire'
import type { WorkGroupRecord } from '../../works/workRecords'
import type { NfcStart } from '../status/useNfcStart'
import type { WorkContext } from '../workContext'
import { chainOf } from '../workRules'
import { workChecklistsOf, type WorkChecklist } from './workChecklists'

interface Listeners {
  onAnswered(): void
  /** The last open quest of the work was answered. */
  onCompleted(): void
}

/** What is left of one that a colleague has removed, as with its label: it tells what becomes of the last answers. */
const emptied = (former: WorkChecklist): WorkChecklist => ({
  ...former,
  api: checklists.getApi('housekeeping/checklists', former.api.subject),
})

function guard(api: ChecklistApi, nfc: NfcStart): void {
  const ownRule = api.allowCheck
  api.allowCheck = (memberID, forView) => {
    if (forView || !nfc.barsAnswers()) return ownRule(memberID, forView)
    // The dialog gives the reason. The quest's own, that the member may not answer, would mislead.
    void nfc.askForTag().then(() => api.checklist.quests.forEach((quest) => (quest.errors = [])))
    return false
  }
}

/** The checklists of a work and of the works before and after it, made anew with every load, also of the labels. */
export function useWorkChecklists({ work, reload }: WorkContext, nfc: NfcStart, listeners: Listeners) {
  const all = shallowRef<WorkChecklist[]>([])
  const of = ({ ID }: WorkGroupRecord) => all.value.filter(({ workGroupID }) => workGroupID === ID)
  const own = () => of(work.value).map(({ api }) => api)
  const isComplete = () => own().every((api) => api.getOpenQuests().length === 0)

  function checkCompletion({ info, warningMessage, changes }: RespondReply): void {
    if (info === 'taskStateChanged' && !warningMessage) void reload()
    else if (info === 'checklistCompleted' && toList(changes?.new).length && isComplete())
      listeners.onCompleted()
  }

  let isGone = false

  /** The last answers may have waited for the network. Then they complete the list as new ones do, if that is so by now. */
  async function endWaiting(): Promise<void> {
    await reload()
    // By then the page has gone with its work.
    await nextTick()
    if (isGone || !isComplete()) return
    listeners.onAnswered()
    listeners.onCompleted()
  }

  function listen({ api, workGroupID, isOfLabel }: WorkChecklist): (() => void)[] {
    const isOwn = workGroupID === work.value.ID
    return [
      api.hide,
      api.$on('responded', (reply) => {
        if (toFlag(reply.success)) listeners.onAnswered()
        if (isOwn || isOfLabel) checkCompletion(reply)
      }),
      api.$on('refused', () => void reload()),
      api.$on('completeRespondRetrySuccess', () => void endWaiting()),
    ]
  }

  watch(
    [work, () => qvFinishSetup.stateOf(work.value)?.labels],
    ([loaded]) => {
      const present = chainOf(loaded).flatMap(workChecklistsOf)
      const isGone = ({ key }: WorkChecklist) => !present.some((one) => one.key === key)
      const fresh = [...present, ...all.value.filter(isGone).map(emptied)]
      for (const { key, api } of fresh) {
        api.show(all.value.find((former) => former.key === key)?.api)
        guard(api, nfc)
      }
      all.value = fresh
      const removers = fresh.flatMap(listen)
      onWatcherCleanup(() => removers.forEach((remove) => remove()))
    },
    { immediate: true },
  )

  whenItemGoes(() => {
    isGone = true
    all.value.forEach(({ api }) => api.end())
  })

  return {
    of: (group: WorkGroupRecord) => of(group).filter(({ api }) => api.checklist.ID),
    isComplete,
    getUnfinishedUpload: () =>
      own()
        .map((api) => api.getUnfinishedUpload())
        .find((uploadApi) => uploadApi !== undefined),
    /** Rejects when an answer has to stay on the phone. */
    sendAnswers: () => Promise.all(own().map((api) => api.retrySending())),
  }
}
