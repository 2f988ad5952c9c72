import { nextTick, watch } from 'vue'
import { isFinished } from '@/common/housekeeping/status/statuses'
import { isAsShown, readAgain } from '@/common/item/readAgain'
import type { UploadApi } from '@/common/uploads/uploads'
import { user } from '@/core/session/user'
import { missing, ownStep } from '@/core/errors/outcome'
import { t } from '@/i18n/lang'
import { isSame } from '@/lib/collections/keepSame'
import { within } from '@/lib/within'
import { whenItemGoes } from '@/shell/detail/whenItemGoes'
import { useCompletionOffer } from '@/tasks/checklist/useCompletionOffer'
import { askToConfirm } from '@/ui/dialogs/askToConfirm'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { dialogs, type DialogHandle } from '@/ui/dialogs/dialogs'
import { useWorkWrite } from '../changes/useWorkWrite'
import { detailApi, type RequestedStatus, type ReworkResult } from '../detailApi'
import { workUnitName } from '../../works/workFacts'
import type { WorkGroupRecord } from '../../works/workRecords'
import type { WorkContext } from '../workContext'
import { chainOf, doneIn, isTakenBack, isWaiting } from '../workRules'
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

const askWhetherDone = () =>
  askToConfirm({
    headline: t('Complete task', 'housekeeping'),
    text: t('This checklist is completed. Should the work be marked as done?', 'housekeeping'),
    cancel: t('No', 'housekeeping'),
    confirm: t('Yes', 'housekeeping'),
  })

const LEADS_TO: Partial<Record<RequestedStatus, (workStatus: string) => boolean>> = {
  done: isFinished,
  open: isWaiting,
  abort: isWaiting,
}

/** "Dirty" and "Abort". "Regress" has a sheet of its own. */
const UNDOING: readonly RequestedStatus[] = ['open', 'abort']

/** Whether that work of the room is where the step leads, and it was the member who has brought it there. */
function isCarriedOut(work: WorkGroupRecord, workID: number, step: RequestedStatus): boolean {
  const { workStatus = '', statusChanges = [] } = chainOf(work).find(({ ID }) => ID === workID) ?? {}
  const isThere = LEADS_TO[step]?.(workStatus) ?? workStatus === step
  return isThere && statusChanges.at(-1)?.userID === user.get().ID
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
    ask: askWhetherDone,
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
    return !checklists.isComplete()
  }

  /** Whether what the step undoes, or is built upon, is still as the member has seen it. */
  function isAsKnown(shown: WorkGroupRecord, status: RequestedStatus): Promise<boolean> {
    // It has just been read, to look for open points.
    if (status === 'done')
      return isAsShown(Promise.resolve(work.value), { isSame: (now) => !isTakenBack(now, shown) })
    if (!UNDOING.includes(status)) return Promise.resolve(true)
    return isAsShown(readAgain(detailApi.details(shown.ID)), {
      isSame: ({ work: now }) => isSame(doneIn(now), doneIn(shown)),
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
      const isInPlace = !isTakenBack(work.value, shown)
      if (isOpen && isInPlace && !(await askAboutOpenQuests(work.value))) return
    }
    await write(() => setStatus(workID, status), {
      async ask() {
        // Answers that are still on the phone would be marked as not done.
        if (status === 'done') await checklists.sendAnswers()
        return true
      },
      isAsShown: () => isAsKnown(shown, status),
      async findOut() {
        const { work: now } = await detailApi.details(work.value.ID)
        return isCarriedOut(now, workID, status) ? ownStep(undefined) : missing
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
