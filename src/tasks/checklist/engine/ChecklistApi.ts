import { computed, ref } from 'vue'
import { startKeptForms } from '@/common/form/kept/keptForms'
import { uploads, type UploadApi } from '@/common/uploads/uploads'
import { user } from '@/core/session/user'
import { mark } from '@/i18n/lang'
import { detached } from '@/lib/detached'
import { createEventBus } from '@/lib/eventBus'
import { nameOf } from '../questTexts'
import type { ChecklistResponseRecord, ChecklistRole, QuestRecord } from '../records'
import { isOpen } from './answerList'
import { contentErrors, isPastTimeLimit } from './answerRules'
import { editing } from './editing'
import {
  isCheckpoint,
  needsTag,
  possibleInFixedOrder,
  possibleInFreeWalk,
  requiresTag,
  type PossibleQuests,
} from './order'
import { inItem } from './goneAnswers'
import { keepFiles, takeFiles } from './questFiles'
import { responding, type ChecklistEvents, type Responding } from './responding'
import { createState, type ChecklistSource, type ChecklistState } from './state'

interface Internals {
  answers: Responding
  /** Set once another interface has taken over. */
  successor?: ChecklistState
  onUploaded(former: QuestRecord): void
  isOnShow(): boolean
}

const internalsOf = new WeakMap<ChecklistState, Internals>()

/** The interface that stands for the same item now. */
function newest(state: ChecklistState): Internals | undefined {
  const internals = internalsOf.get(state)
  return internals?.successor ? newest(internals.successor) : internals
}

/** Everything about it is reactive. Hosts get one from `checklists.getApi`. */
export function createChecklistApi(source: ChecklistSource) {
  const state = createState(source)
  const bus = createEventBus<ChecklistEvents>()
  const quests = () => state.checklist.quests

  const hasRole = (memberID: number | undefined, ...roles: ChecklistRole[]) =>
    roles.some((role) => state.recipients[memberID ?? 0]?.roles.includes(role))
  const recipientIDs = computed(() =>
    Object.keys(state.recipients)
      .map(Number)
      .filter((ID) => hasRole(ID, 'recipient')),
  )

  const answers = responding(state, source.responses, () => recipientIDs.value, bus)
  const { currentResp, amend, successorOf, tellGone, titleOfItem } = answers.operations

  const hasFixedOrder = () => state.checklist.fixedOrder === true
  const getWalkSetupNeeded = () => quests().some(needsTag)

  const possibleQuests = computed((): PossibleQuests => {
    if (hasFixedOrder()) return possibleInFixedOrder(quests(), currentResp)
    return state.subject.type === 'WALK' ? possibleInFreeWalk(quests(), currentResp) : { quests: quests() }
  })

  const questsAhead = computed(() =>
    hasFixedOrder() && !getWalkSetupNeeded()
      ? quests().filter((quest) => quest.questType !== 'headline' && currentResp(quest).state === 'unset')
      : [],
  )

  /** What a colleague has answered is for creators and admins to change. */
  function isTaken(quest: QuestRecord, memberID: number | undefined): boolean {
    const { activeUserID, state } = currentResp(quest)
    const isForeign = activeUserID && activeUserID !== memberID && state !== 'unset'
    return Boolean(isForeign) && !hasRole(memberID, 'creater', 'admin')
  }

  function validateResponse(answer: ChecklistResponseRecord, quest: QuestRecord): boolean {
    const errors: string[] = []
    if (getWalkSetupNeeded()) errors.push(mark('Please configure the NFC checkpoints.', 'checklist'))
    else if (!api.allowCheck(answer.activeUserID)) errors.push('NOT_ALLOWED_TO_CHECK')

    if (isTaken(quest, answer.activeUserID)) errors.push('NOT_ALLOWED_TO_CHANGE_FOREIGN_CHECK')

    state.responseErrors = [...errors, ...contentErrors(answer, quest)]
    return state.responseErrors.length === 0
  }

  /** The answer goes out again with the upload's ticket, which makes the files part of it. */
  function onUploaded(former: QuestRecord): void {
    const quest = successorOf(former.ID, nameOf(former))
    if (!quest)
      tellGone(former, {
        state: 'done',
        response: former.uploadApi?.uploaded.map(({ title }) => title).join('\n'),
      })
    if (!quest?.uploadApi?.uploadIsReady()) return
    const ticksOff =
      currentResp(quest).state === 'unset' && quest.response !== 'required' && !isCheckpoint(quest)
    amend(quest, ticksOff ? { state: 'done' } : {}).catch(() => undefined)
  }

  const filesOf = ({ ID }: QuestRecord) => `files of ${answers.item} ${ID}`

  function generateUploadApiForQuest(quest: QuestRecord): UploadApi {
    const { attachementPoolID, instanceID, userID } = currentResp(quest)
    const subject = {
      questID: quest.ID,
      item: state.subject,
      checklistID: quest.checklistID,
      poolId: attachementPoolID ?? null,
      instanceID: instanceID ?? null,
      userID: userID ?? null,
    }
    if (quest.uploadApi) {
      quest.uploadApi.setSubject(subject)
      return quest.uploadApi
    }
    const uploadApi = uploads.getApi('checklist/attachement', subject, answers.pendingTicket(quest))
    detached(() => uploadApi.on('uploadDone', () => newest(state)?.onUploaded(quest)))
    const title = () => inItem(titleOfItem(), nameOf(quest))
    keepFiles(filesOf(quest), title, uploadApi, () => newest(state)?.isOnShow() ?? false)
    return (quest.uploadApi = uploadApi)
  }

  const isOnShow = ref(false)
  async function takeLeftFiles(): Promise<void> {
    // The checklist may be the first that is on show after a start of the app.
    await startKeptForms()
    if (!isOnShow.value) return
    for (const quest of quests()) takeFiles(filesOf(quest), () => generateUploadApiForQuest(quest))
  }

  function show(previous?: ChecklistState): void {
    isOnShow.value = true
    const earlier = previous && previous !== state && internalsOf.get(previous)
    const refused: [ChecklistResponseRecord, QuestRecord][] = []
    if (earlier && earlier.answers.item === answers.item) {
      earlier.successor = state
      answers.takeOver(earlier.answers.acceptedAt)
      for (const former of previous.checklist.quests) {
        const { ID, key, errors, unsaved, warningMessage, uploadApi } = former
        const lost = unsaved ?? former.refused
        const quest = successorOf(ID, nameOf(former))
        // Its row stays, with what is being typed there.
        if (quest) quest.key = key
        if (quest && quest.ID !== ID && unsaved) refused.push([unsaved, quest])
        else if (quest)
          Object.assign(quest, { errors, unsaved, refused: former.refused, warningMessage, uploadApi })
        else if (lost) earlier.answers.operations.tellGone(former, lost)
      }
    }
    answers.show()
    void takeLeftFiles()
    // Their quests had been replaced.
    for (const [answer, quest] of refused) answers.operations.respond(answer, quest).catch(() => undefined)
  }

  const api = Object.assign(state, editing(state), answers.operations, {
    /** Returns the function that removes the handler. One added during a component's setup ends with it. */
    $on: bus.on.bind(bus),
    /** The item has to be read anew: answers of which the host has not heard are there, or one was refused. */
    onOutdated(reload: () => unknown): () => void {
      const removers = [bus.on('completeRespondRetrySuccess', reload), bus.on('refused', reload)]
      return () => removers.forEach((remove) => remove())
    },

    /**
     * To be called once the checklist is on show, with the interface that it replaces after the item was read again:
     * uploads under way and errors go on here.
     */
    show,
    /** To be called when it is replaced or left. What becomes of its answers is then told without it. */
    hide: (): void => {
      isOnShow.value = false
      answers.hide()
    },
    /** To be called when the whole item has gone. What the server takes no more can then still be read and copied. */
    end: (): void => createChecklistApi({ ...source, checklist: null, responses: [] }).show(state),

    getQuestByIndex: (index: number) => quests()[index],
    /** The quests that are not answered, or only in progress. */
    getOpenQuests: () =>
      quests().filter((quest) => quest.questType !== 'headline' && isOpen(currentResp(quest))),

    getRealRecipients: () => recipientIDs.value,
    isRecipient: (memberID: number) => hasRole(memberID, 'recipient'),
    isCreater: (memberID: number) => hasRole(memberID, 'creater'),
    isAdmin: (memberID: number) => hasRole(memberID, 'admin'),

    /** Hosts may replace it. `forView` tells the view's question from the test of an actual answer. */
    allowCheck: (memberID: number | undefined, _forView?: boolean): boolean =>
      hasRole(memberID, 'recipient', 'creater', 'admin') && !getWalkSetupNeeded(),

    /** Leaves the reasons for a refusal in `responseErrors`. */
    validateResponse,

    /** Neither the answer can be changed, nor a note or a photo added to it. */
    blockedByColleague(quest: QuestRecord, showErrors = false): boolean {
      const isBlocked = isTaken(quest, user.get().ID)
      if (isBlocked && showErrors) quest.errors = ['NOT_ALLOWED_TO_CHANGE_FOREIGN_CHECK']
      return isBlocked
    },

    blockedByReadOnly(quest: QuestRecord, showErrors = false): boolean {
      const isBlocked = state.readOnlyMode && isPastTimeLimit(currentResp(quest), state.responseTimeLimit)
      if (isBlocked && showErrors)
        quest.errors = [mark('This subtask cannot be changed anymore!', 'checklist')]
      return isBlocked
    },

    hasFixedOrder,
    getWalkSetupNeeded,
    getPossibleQuests: () => possibleQuests.value,
    /** In a fixed order: the first quest without an answer, and the first such checkpoint that is to be scanned. */
    getNextQuest: () => questsAhead.value[0] ?? null,
    getNextCheckpoint: () => questsAhead.value.find(requiresTag) ?? null,

    /** The upload interface for the files of a quest's answer, made on first use. */
    generateUploadApiForQuest,
    /** That of an answer whose files are not all there yet. An item that is completed takes no more of them. */
    getUnfinishedUpload: () =>
      quests()
        .map(({ uploadApi }) => uploadApi)
        .find((uploadApi) => uploadApi && !uploadApi.isComplete()),
    isUploading: () => quests().some(({ uploadApi }) => uploadApi && !uploadApi.uploadIsReady()),
  })

  // Files that have failed are offered by themselves once there is no quest to show them.
  internalsOf.set(state, { answers, onUploaded, isOnShow: () => isOnShow.value && quests().length > 0 })
  return api
}

export type ChecklistApi = ReturnType<typeof createChecklistApi>
