import { nextTick, watch } from 'vue'
import { isFinished } from '@/common/housekeeping/status/statuses'
import { ensureAsShown, readAgain } from '@/common/sending/readAgain'
import { outcomeOfStep } from '@/common/sending/stepOutcome'
import type { UploadApi } from '@/common/uploads/uploads'
import { t } from '@/i18n/lang'
import { within } from '@/lib/within'
import { whenItemGoes } from '@/shell/detail/whenItemGoes'
import { useCompletionOffer } from '@/tasks/checklist/useCompletionOffer'
import { askToConfirm, type Question } from '@/ui/dialogs/askToConfirm'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { useWorkWrite } from '../changes/useWorkWrite'
import { detailApi, type RequestedStatus, type ReworkResult } from '../detailApi'
import { workUnitName } from '../../works/workFacts'
import type { WorkGroupRecord } from '../../works/workRecords'
import type { WorkContext } from '../workContext'
import { historyOf, phaseOf, timesIn } from '../workRules'
import ResultSheet from './ResultSheet.vue'
import { useCountdown } from './useCountdown'
import type { NfcStart } from './useNfcStart'

const LONGEST_READING_MS = 3000

interface Checklists {
  isComplete(): boolean
  getUnfinishedUpload(): UploadApi | undefined
  sendAnswers(): Promise<unknown>
}

/** Names the room: on a slow line, the member may be elsewhere by then. */
const askAboutOpenQuests = ({ workUnit }: WorkGroupRecord) =>
  askToConfirm({
    headline: `${t('Incomplete checklist', 'tasks')}: ${workUnitName(workUnit)}`,
    text: t('A checklist is not completed. Some checkpoints will be marked as not done.', 'housekeeping'),
    cancel: t('Cancel', 'tasks'),
    confirm: t('Continue', 'tasks'),
    danger: true,
  })

const whetherDone = (): Question => ({
  headline: t('Complete task', 'housekeeping'),
  text: t('This checklist is completed. Should the work be marked as done?', 'housekeeping'),
  cancel: t('No', 'housekeeping'),
  confirm: t('Yes', 'housekeeping'),
})

/** Whether nothing has happened since the room was as `shown` that the step would undo. */
function isInPlace(now: WorkGroupRecord, shown: WorkGroupRecord, step: RequestedStatus): boolean {
  const undone = phaseOf(step) === 'done' ? 'open' : 'done'
  return timesIn(undone, now) === timesIn(undone, shown)
}

const completionsOf = ({ statusChanges }: WorkGroupRecord) =>
  statusChanges.filter(({ newStatus }) => isFinished(newStatus)).length

/** By work: whoever has answered its last point is still to be asked. */
const unasked = new Map<string, RequestedStatus>()

export function useStatusChanges(context: WorkContext, nfc: NfcStart, checklists: Checklists) {
  const { work, reload } = context
  const { inTurn, write, isBusy } = useWorkWrite(context)
  const { progressWarning, restart } = useCountdown()
  const completion = useCompletionOffer({
    // An inspection has to wait once its room has been sent back.
    item: () => {
      const { ID, previousWork } = work.value
      return [ID, completionsOf(work.value), isFinished(previousWork?.workStatus)].join()
    },
    unasked,
    readAnew: reload,
    isReady: () => !isFinished(work.value.workStatus) && checklists.isComplete(),
    question: whetherDone,
    complete: (status) => markStatus(status),
  })

  watch(work, ({ timeRemaining }) => restart(timeRemaining), { immediate: true })

  let isGone = false
  whenItemGoes(() => (isGone = true))

  const setStatus = async (workID: number, status: RequestedStatus, result?: ReworkResult) =>
    restart(await detailApi.setStatus(workID, status, result))

  async function sendBack(workID: number): Promise<void> {
    const sheet: DialogHandle<void> = dialogs.open(ResultSheet, {
      work: work.value,
      workID,
      send: (result: ReworkResult) => inTurn(() => setStatus(workID, 'rework', result)),
      // Also if its answer was lost, and the sheet has found out by itself.
      after: () => inTurn(reload),
      // Inside another work, it may come without them.
      readFiles: async () => (await detailApi.details(workID)).work.attachements,
    })
    await unlessDismissed(sheet)
  }

  /** Colleagues may have answered the rest since the work was read, or added a task. The question does not wait for long. */
  async function isIncomplete(): Promise<boolean> {
    await inTurn(() => within(LONGEST_READING_MS, reload()))
    await nextTick()
    return !isFinished(work.value.workStatus) && !checklists.isComplete()
  }

  async function ensureKnown(shown: WorkGroupRecord, status: RequestedStatus): Promise<void> {
    if (status === 'in_progress' || status === 'paused') return
    await ensureAsShown(readAgain(detailApi.details(shown.ID)), {
      isSame: ({ work: now }) => isInPlace(now, shown, status),
      show: reload,
    })
  }

  const markStatus = (status: RequestedStatus, workID = work.value.ID): Promise<void> =>
    status === 'done' ? completion.inPlace(() => changeStatus(status, workID)) : changeStatus(status, workID)

  async function changeStatus(status: RequestedStatus, workID: number): Promise<void> {
    if (status === 'in_progress' && nfc.isRequired.value) return nfc.askForTag()
    if (status === 'rework') return sendBack(workID)
    const unfinished = status === 'done' && checklists.getUnfinishedUpload()
    if (unfinished) return unfinished.notReadyAlert(() => markStatus(status, workID))
    const shown = work.value
    if (status === 'done') {
      const isOpen = await isIncomplete()
      // The page says so.
      if (isGone) return
      if (isOpen && isInPlace(work.value, shown, status) && !(await askAboutOpenQuests(work.value))) return
    }
    await write(() => setStatus(workID, status), {
      async ask() {
        // Answers that are still on the phone would be marked as not done.
        if (status === 'done') await checklists.sendAnswers()
        return true
      },
      catchUp: () => ensureKnown(shown, status),
      async findOut() {
        const { work: now } = await detailApi.details(shown.ID)
        return outcomeOfStep({
          now: historyOf(workID, now),
          shown: historyOf(workID, shown),
          authorOf: ({ userID }) => userID,
          isIt: ({ newStatus }) => phaseOf(newStatus) === phaseOf(status),
          answer: () => undefined,
        })
      },
      isStep: true,
    })
  }

  /** For answers and scans, of which several may come before the first has started the work. */
  async function startOnce(): Promise<void> {
    if (!isBusy.value) await markStatus('in_progress')
  }

  return { markStatus, startOnce, offerDone: () => completion.offer('done'), isBusy, progressWarning }
}
