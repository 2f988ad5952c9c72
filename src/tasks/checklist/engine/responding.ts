import { computed, shallowRef } from 'vue'
import { offerWords } from '@/common/form/kept/leftForms'
import { tellLostFiles } from '@/common/uploads/uploadFailure'
import { user } from '@/core/session/user'
import type { EventBus } from '@/lib/eventBus'
import { toList, toNumber, type WireNumber } from '@/lib/wire'
import { nameOf } from '../questTexts'
import type { ChecklistResponseRecord as Answer, QuestRecord } from '../records'
import { namesChanges, postIncomplete, readResponse, type RespondReply, type WireResponse } from '../wire'
import { byQuest, countingAnswer, latestTime, takesPlaceOf, withAnswer } from './answerList'
import {
  answerQueue,
  itemOf,
  type AnswerContext,
  type Delivery,
  type NewAnswer,
  type PendingAnswer,
  type ShownChecklist,
} from './answerQueue'
import { addedTo, joinedTo } from './answerRules'
import { offerGone } from './goneAnswers'
import { errorsOf, errorText, isExplained, isNotTheirs, isTaken, refusalTexts } from './refusals'
import type { ChecklistState } from './state'

export interface ChecklistEvents {
  /** The reply to a new answer, before and after it is applied. Queued answers raise neither. */
  respond: [reply: RespondReply]
  responded: [reply: RespondReply]
  /** An answer, new or queued, has been taken back. Its quest says why. */
  refused: [quest: QuestRecord]
  /** The queue was sent, and so was the new answer behind it, if there was one. The item has to be read anew. */
  completeRespondRetrySuccess: []
  setIncomplete: [reply: RespondReply]
}

/** A read of the item that began before an answer was stored may arrive this much later than the answer's reply. */
const OVERTAKEN_MS = 15_000

/** The answers: those that the server has, overlaid with those that are on their way to it. */
export function responding(
  state: ChecklistState,
  given: readonly WireResponse[],
  recipientIDs: () => number[],
  bus: EventBus<ChecklistEvents>,
) {
  const stored = shallowRef<readonly Answer[]>(toList(given).map(readResponse))
  const acceptedAt = new Map<Answer, number>()

  const getQuest = (ID: WireNumber | undefined) =>
    state.checklist.quests.find((quest) => quest.ID === toNumber(ID)) ?? null

  /**
   * The quest, or the one that has taken its place since the checklist was saved anew. In other words that may ask for something else,
   * which nobody has answered. Each save names only the last IDs, so after two it is known by its words alone, if no other has the same.
   */
  function successorOf(ID: number | undefined, name?: string): QuestRecord | null {
    const alike = state.checklist.quests.filter((quest) => !name || nameOf(quest) === name)
    const successor = getQuest(ID) ?? alike.find(({ formerQuestID }) => formerQuestID === toNumber(ID))
    const [namesake, other] = name ? alike : []
    return successor ?? (other ? null : (namesake ?? null))
  }

  const titleOfItem = () => state.subject.title ?? state.defaultLocation?.name

  /** The quest shows the server's answer. What the member had written in its place can still be read and copied. */
  function offerWritten(quest: QuestRecord, answer: Answer): boolean {
    const isTyped = ['required', 'optional', 'number'].includes(quest.response)
    const known = [currentResp(quest), answer.formerResponse]
    const words = (isTyped ? (['response', 'comment'] as const) : (['comment'] as const))
      .filter((field) => !known.some((one) => one?.[field] === answer[field]))
      .flatMap((field) => answer[field] || [])
    if (words.length) offerWords(nameOf(quest), words.join('\n'))
    return words.length > 0
  }

  function store(answer: Answer, at = Date.now()): void {
    stored.value = withAnswer(stored.value, answer, state.checklist.mode)
    acceptedAt.set(answer, at)
  }

  function applyChanges({ changes, warningMessage }: RespondReply): void {
    for (const answer of toList(changes?.new).map(readResponse)) {
      const quest = getQuest(answer.questID)
      if (!quest) continue
      store(answer)
      quest.warningMessage = warningMessage ?? undefined
    }
    state.responseErrors = []
  }

  const item = itemOf(state.subject)

  function contextOf(response: Answer, ticket?: string): AnswerContext {
    const known = state.checklist.quests.map((quest) =>
      quest.ID === response.questID ? response.formerResponse : currentResp(quest),
    )
    const uploadApi = getQuest(response.questID)?.uploadApi
    return {
      checklistID: state.checklist.ID,
      item: state.subject,
      latestResponseCreateTime: latestTime(known) ?? 'unset',
      ticket: uploadApi ? (uploadApi.ticket ?? undefined) : ticket,
    }
  }

  /** A queued answer has gone out. Its reply does not tell the host what has become of the item. */
  let isBehind = false

  function settle({ ID, responseTime }: PendingAnswer): void {
    isBehind ||= responseTime !== undefined
    if (!isBehind || answerQueue.pendingFor(item).some((other) => other.ID !== ID)) return
    isBehind = false
    bus.emit('completeRespondRetrySuccess')
  }

  const self: ShownChecklist = {
    contextOf: (response, ticket) => (state.checklist.ID ? contextOf(response, ticket) : undefined),

    filesFor: ({ questID }) => getQuest(questID)?.uploadApi?.uploaded ?? [],

    accept(entry, reply, files) {
      const isNew = entry.responseTime === undefined
      if (isNew) bus.emit('respond', reply)
      if (!reply.changes || !(namesChanges(reply) || toList(reply.errors).length))
        store(readResponse(entry.response))
      applyChanges(reply)
      // They must not be sent again when the ticket expires.
      const uploadApi = files.length ? getQuest(entry.response.questID)?.uploadApi : undefined
      uploadApi?.setUploaded(uploadApi.uploaded.filter((file) => !files.includes(file)))
      for (const error of toList(reply.errors)) getQuest(error.data?.questID)?.errors.push(errorText(error))
      if (isNew) bus.emit('responded', reply)
      settle(entry)
    },

    refuse(entry, failure) {
      settle(entry)
      const { questID } = entry.response
      for (const { data } of errorsOf(failure))
        if (data?.existingResponse) store({ ...readResponse(data.existingResponse), questID })
      const quest = getQuest(questID)
      if (!quest) {
        offerGone(entry.title, entry.questName, entry.response)
        return
      }
      quest.errors = refusalTexts(failure)
      quest.unsaved = isExplained(failure) ? undefined : entry.response
      // What has been added to it since says as much, and is refused as well.
      const isLast = !latestPending(quest)
      const isOffered = !quest.unsaved && isLast && offerWritten(quest, entry.response)
      quest.refused = isNotTheirs(failure) && !isOffered ? entry.response : undefined
      if (isLast && isTaken(failure) && quest.uploadApi?.uploadIsReady()) {
        // They may have arrived before, and a colleague has changed the answer since.
        const stored = [currentResp(quest), entry.response.formerResponse].flatMap(
          (one) => one?.attachements ?? [],
        )
        const titles = quest.uploadApi.uploaded.map(({ title }) => title)
        tellLostFiles(titles.filter((title) => !stored.some((file) => file.title === title)))
        quest.uploadApi = undefined
      }
      bus.emit('refused', quest)
    },

    redirect() {
      for (const { ID, response, context, questName } of answerQueue.pendingFor(item)) {
        const quest = successorOf(response.questID, questName)
        if (!quest || quest.ID === response.questID) continue
        const redirected = { ...response, questID: quest.ID }
        answerQueue.redirect(ID, redirected, contextOf(redirected, context.ticket))
      }
    },
  }

  const responses = computed(() =>
    answerQueue
      .pendingFor(item)
      .reduce((list, { response }) => withAnswer(list, response, state.checklist.mode), stored.value),
  )
  const responsesByQuest = computed(() => byQuest(responses.value))

  function currentResp(quest: QuestRecord): Answer {
    const answers = responsesByQuest.value.get(quest.ID) ?? []
    return countingAnswer(answers, state.checklist.mode, user.get().ID, recipientIDs())
  }

  const latestPending = ({ ID }: QuestRecord) =>
    answerQueue.pendingFor(item).findLast(({ response }) => response.questID === ID)

  /**
   * Names the answer that gives way: the one on show or, if a colleague has answered since its member began,
   * the one before. What is still on its way may be refused, so that what follows it replaces the same.
   */
  function inPlace(answer: Answer, current: Answer): Answer {
    const isPending = current.formerResponse !== undefined
    const joined = isPending ? undefined : joinedTo(current, answer)
    const isOwn = isPending || current.activeUserID === user.get().ID
    const seen = (!isOwn && answer.formerResponse) || current
    return joined ?? { ...answer, formerResponse: seen.formerResponse ?? seen }
  }

  function toSend(answer: Answer, quest: QuestRecord): NewAnswer {
    const response = inPlace({ ...answer, questID: quest.ID }, currentResp(quest))
    const context = contextOf(response)
    const names = { title: titleOfItem(), questName: nameOf(quest) }
    return { item, apiBase: state.apiBase, ...names, response, context }
  }

  function respond(answer: Answer, quest: QuestRecord): Promise<RespondReply> {
    const shown = getQuest(quest.ID)
    if (shown) Object.assign(shown, { errors: [], unsaved: undefined, refused: undefined })
    return answerQueue.send(toSend(answer, quest))
  }

  const ownedResp = (answer: Answer): Answer => ({
    ...addedTo(answer),
    userID: answer.userID ?? user.get().ID,
  })

  /** Sends the current answer, or the one that the member has `seen`, with some fields changed. */
  const amend = (
    quest: QuestRecord,
    changes: Partial<Answer>,
    seen = currentResp(quest),
  ): Promise<RespondReply> => respond({ ...ownedResp(seen), formerResponse: seen, ...changes }, quest)

  const operations = {
    getQuest,
    successorOf,
    offerWritten,
    titleOfItem,
    /** For a quest that has gone: what was to be its answer is offered to be read. */
    tellGone: (quest: QuestRecord, answer: Parameters<typeof offerGone>[2]) =>
      offerGone(titleOfItem(), nameOf(quest), answer),
    getResponses: () => responses.value,
    getResponsesByQuest: () => responsesByQuest.value,
    setResponses: (list: readonly WireResponse[]) => {
      stored.value = toList(list).map(readResponse)
    },
    injectNewResponse: (quest: QuestRecord, answer: Answer) => store({ ...answer, questID: quest.ID }),

    /** The answer that counts for the current member; in the state "unset" when there is none. Reactive. */
    currentResp,

    /**
     * Shows an answer at once and sends it, after any that are queued. When it rejects, all has been seen to: the
     * answer is queued, or it is taken back and the quest says why.
     */
    respond,
    amend,
    /** The current answer as plain data, for what is to be noted at it once this checklist may have been left. */
    answerToNote: (quest: QuestRecord): NewAnswer => toSend(ownedResp(currentResp(quest)), quest),
    addNote: (quest: QuestRecord, comment: string, seen?: Answer) => amend(quest, { comment }, seen),

    /** Sends what is not with the server yet. Rejects when some of it has to stay queued. */
    retrySending: () => answerQueue.sendAll(item),
    /** The answers that wait for the network, oldest first. */
    getFailedRequests: () => answerQueue.queuedFor(item),
    /** Why the quest's latest answer is not saved yet: it is on its way, or waits for the network. */
    getDelivery(quest: QuestRecord): Delivery | undefined {
      const latest = latestPending(quest)
      return latest && (latest.responseTime === undefined ? 'underWay' : 'queued')
    },

    async setIncomplete(): Promise<void> {
      const reply = await postIncomplete(state.apiBase, state.checklist.ID, state.subject)
      bus.emit('setIncomplete', reply)
      applyChanges(reply)
    },
  }

  /** Keeps what the server has only just taken from an earlier interface. */
  function takeOver(earlier: ReadonlyMap<Answer, number>): void {
    for (const [answer, at] of earlier) {
      const read = stored.value.find((other) => takesPlaceOf(answer, other, state.checklist.mode))
      const isNewer = !read || (answer.createTime ?? 0) > (read.createTime ?? 0)
      if (isNewer && Date.now() - at < OVERTAKEN_MS && getQuest(answer.questID)) store(answer, at)
    }
  }

  /** That of the files which wait with the quest's answer. Further ones join them. */
  const pendingTicket = (quest: QuestRecord) => latestPending(quest)?.context.ticket

  return {
    operations,
    item,
    acceptedAt,
    pendingTicket,
    show: () => answerQueue.show(item, self),
    hide: () => answerQueue.hide(item, self),
    takeOver,
  }
}

export type Responding = ReturnType<typeof responding>
