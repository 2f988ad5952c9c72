import { user } from '@/core/session/user'
import { t } from '@/i18n/lang'
import { isSameAnswer, nowInSeconds } from '../engine/answerRules'
import type { ChecklistApi } from '../engine/ChecklistApi'
import { checkpointBefore, isCheckpoint } from '../engine/order'
import { chosenOf, type ChecklistResponseRecord, type QuestRecord } from '../records'
import { draftAnswer, type RequestedState } from './answerDraft'
import { createEntryFromQuest } from './linkedEntries'

export interface AnswerRequest {
  state: RequestedState
  response?: string
  comment?: string
  /** The answer that the member had before them when they began, if that may have changed since. */
  seen?: ChecklistResponseRecord
  /** Whose answer it is, when not the current member's. */
  userID?: number
}

/** "mistyped": the entry can be corrected. "refused": the answer is not allowed. The quest says why in both cases. */
export type AnswerResult = 'sent' | 'unchanged' | 'mistyped' | 'refused'

function orderError(api: ChecklistApi, quest: QuestRecord): string | undefined {
  if (api.getPossibleQuests().quests.includes(quest)) return undefined
  if (api.hasFixedOrder()) return t('Checkpoints must be completed in sequential order', 'tasks')
  const [place] = chosenOf(checkpointBefore(api.checklist.quests, quest)?.meta.location)
  return place
    ? `${t('The following checkpoint must be scanned:', 'tasks')} ${place.name}`
    : t('The previous checkpoint must be completed', 'tasks')
}

/** Whether it is the quest's turn and its answer may still change, by this member. If not, the quest says why. */
export function isAnswerable(api: ChecklistApi, quest: QuestRecord): boolean {
  if (api.blockedByReadOnly(quest, true) || api.blockedByColleague(quest, true)) return false
  const error = orderError(api, quest)
  if (error) quest.errors = [error]
  return !error
}

/** With `createEntry`, for the entry that a negative answer calls for, once the server has it. */
export async function sendAnswer(
  api: ChecklistApi,
  quest: QuestRecord,
  answer: ChecklistResponseRecord,
  createEntry = createEntryFromQuest,
): Promise<void> {
  const isStored = await api.respond(answer, quest).then(
    () => true,
    () => false,
  )
  const isNegative = answer.state === 'problem' && api.currentResp(quest).state === 'problem'
  if (isStored && isNegative && quest.questType === 'status') createEntry(api, quest)
}

/** Checks what the member asks for, shows it at once and sends it. */
export function answerQuest(
  api: ChecklistApi,
  quest: QuestRecord,
  request: AnswerRequest,
  createEntry = createEntryFromQuest,
): AnswerResult {
  if (!isAnswerable(api, quest)) return 'refused'
  const current = api.currentResp(quest)
  const draft = draftAnswer(quest, current.state, request.state, request.response ?? '')
  if ('error' in draft) {
    quest.errors = [draft.error]
    return 'mistyped'
  }

  const activeUserID = user.get().ID
  const answer: ChecklistResponseRecord = {
    ...draft,
    formerResponse: request.seen,
    userID: request.userID ?? activeUserID,
    activeUserID,
    createTime: nowInSeconds(),
    comment: request.comment ?? current.comment,
  }
  const isValid = api.validateResponse(answer, quest)
  quest.errors = [...api.responseErrors]
  if (!isValid) return 'refused'
  // Also when nothing has to be sent: the member has given up the answer that was not saved.
  quest.unsaved = undefined

  const isPassedAgain = isCheckpoint(quest) && current.state === 'done'
  if (isSameAnswer(answer, current) && !isPassedAgain) return 'unchanged'
  void sendAnswer(api, quest, answer, createEntry)
  return 'sent'
}
