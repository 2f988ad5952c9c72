import type { AttachmentRecord } from '@/common/attachments/attachmentRecord'
import { unsentList } from '@/common/unsent/unsentList'
import { unsentQueue, type UnsentEntry } from '@/common/unsent/unsentQueue'
import { LostAnswer, sendWatched } from '@/core/errors/lostAnswer'
import { noteFault } from '@/core/errors/uncaughtErrors'
import { WordedFailure } from '@/core/errors/WordedFailure'
import { isFinalRefusal, isLackOfNetwork } from '@/core/http/refusals'
import { userCore } from '@/core/session/userCore'
import { t, tKey } from '@/i18n/lang'
import { uuid } from '@/lib/uuid'
import { toList, toNumber } from '@/lib/wire'
import { toast } from '@/ui/toast/toast'
import { eventOn } from '../../item/occurrences'
import type { TaskKey } from '../../item/taskRecord'
import type { ChecklistResponseRecord, LinkedEntry } from '../records'
import { postResponse, readResponse, type RespondPayload, type RespondReply } from '../wire'
import { bothNotes, isSameAnswer, joinedTo, nowInSeconds } from './answerRules'
import { offerGone } from './goneAnswers'
import { errorsOf, isNotTheirs, refusalTexts } from './refusals'

/** What goes to the server with an answer. */
export type AnswerContext = Omit<
  RespondPayload,
  keyof ChecklistResponseRecord | 'responseTime' | 'curQuestResponseTime'
>

/** An answer that the member has given and the server has not taken yet. */
export interface PendingAnswer extends UnsentEntry {
  /** Whose checklist it answers, by `itemOf`. */
  item: string
  apiBase: string
  /** By what the member knows the item and the quest, should they be gone. */
  title?: string
  questName?: string
  response: ChecklistResponseRecord
  context: AnswerContext
  /** When its first send failed. From then on it is queued. */
  responseTime?: number
}

export type NewAnswer = Omit<PendingAnswer, 'ID' | 'userID'>

export type Delivery = 'underWay' | 'queued'

/** The checklist that is on show. */
export interface ShownChecklist {
  /**
   * `ticket` is that of files which were uploaded before the checklist was opened anew. Nothing where a colleague has removed the
   * checklist.
   */
  contextOf(response: ChecklistResponseRecord, ticket: string | undefined): AnswerContext | undefined
  /** What goes with the answer now. `accept` gets it, since it is the answer's from then on. */
  filesFor(response: ChecklistResponseRecord): readonly AttachmentRecord[]
  accept(entry: PendingAnswer, reply: RespondReply, files: readonly AttachmentRecord[]): void
  refuse(entry: PendingAnswer, failure: unknown): void
  /** If the quests were saved anew since their answers were given, these go to their successors. */
  redirect(): void
}

/** The fields of a subject that tell one item from another. */
const ITEM_FIELDS = ['taskID', 'dayID', 'handoverID', 'workID', 'labelID'] as const

/** Stays the same when a task is moved to another day, so that what is answered there stays with it. */
export function itemOf(subject: Partial<TaskKey & Record<(typeof ITEM_FIELDS)[number], unknown>>): string {
  const eventID = eventOn(subject)
  const named = eventID ? { ...subject, dayID: `event ${eventID}` } : subject
  return ITEM_FIELDS.map((field) => named[field]).join()
}

const list = unsentList<PendingAnswer>('checklistAnswers', {
  // What was under way when the app ended may have arrived or not.
  toEntry: (entry) => ({ responseTime: entry.response.createTime ?? nowInSeconds(), ...entry }),
})
/** By item. */
const shown = new Map<string, ShownChecklist>()

const isQueued = ({ responseTime }: PendingAnswer) => responseTime !== undefined
const queued = ({ responseTime = nowInSeconds() }: PendingAnswer) => ({ responseTime })

const queue = unsentQueue<PendingAnswer, RespondReply>(list, {
  lineOf: ({ item }) => item,
  mayPass: (entry, older) =>
    !isQueued(entry) && !isQueued(older) && entry.response.questID !== older.response.questID,
  send,
  held: queued,
})

/** What the server has in place of the answer that it refuses. */
function existingIn(failure: unknown, { questID }: ChecklistResponseRecord) {
  const existing = errorsOf(failure).find(({ data }) => data?.existingResponse)?.data?.existingResponse
  return existing ? { ...readResponse(existing), questID } : undefined
}

/** Whether that says the same already. It would lack the files or the entry that this answer may bring. */
const isEqual = (existing: ChecklistResponseRecord, { response, context }: PendingAnswer): boolean =>
  !context.ticket && !response.meta && isSameAnswer(existing, response)

/** Whether it is this answer, which has arrived although nobody has heard of it. */
const isEarlierTry = (
  { createTime, activeUserID, state }: ChecklistResponseRecord,
  { response, responseTime }: PendingAnswer,
): boolean =>
  Boolean(responseTime && createTime) &&
  createTime === response.createTime &&
  activeUserID === response.activeUserID &&
  state === response.state

/** Whether the answer goes out again by itself. On show, the member is told of a server's failure to take a new one. */
const isPassing = (failure: unknown, entry: PendingAnswer): boolean =>
  failure instanceof LostAnswer ||
  isLackOfNetwork(failure) ||
  (!isFinalRefusal(failure) && (isQueued(entry) || !shown.has(entry.item)))

function refuse(entry: PendingAnswer, failure: unknown): void {
  noteFault(failure)
  const checklist = shown.get(entry.item)
  if (checklist) {
    const current = list.find(entry.ID) ?? entry
    list.remove(entry.ID)
    checklist.refuse(current, failure)
  } else if (isNotTheirs(failure)) {
    // A room that was passed on does not show its checklist again.
    list.remove(entry.ID)
    offerGone(entry.title, entry.questName, entry.response)
  } else {
    // It waits for its checklist to be on show, so that its quest can say why.
    list.change(entry.ID, { isRefused: true, ...queued(entry) })
    toast.error(t('The answer could not be saved. Please try again.', 'checklist'))
  }
}

/** Changes what the member has answered to the same quest since. */
function changeNext(
  { ID, item, response: { questID } }: PendingAnswer,
  change: (next: ChecklistResponseRecord) => Partial<ChecklistResponseRecord>,
): void {
  for (const { ID: nextID, response } of queue.inLine(item))
    if (nextID !== ID && response.questID === questID)
      list.change(nextID, { response: { ...response, ...change(response) } })
}

async function send(entry: PendingAnswer): Promise<RespondReply> {
  const { ID, item, apiBase, response, context, responseTime } = entry
  const current = shown.get(item)?.contextOf(response, context.ticket) ?? context
  const replaced = { curQuestResponseTime: response.formerResponse?.createTime ?? 'unset' } as const
  const payload = { ...response, ...current, ...replaced, responseTime }
  const files = shown.get(item)?.filesFor(response) ?? []
  let reply: RespondReply
  try {
    reply = await sendWatched(() => postResponse(apiBase, payload), 'change')
  } catch (failure) {
    const existing = existingIn(failure, response)
    const isThere = existing && isEqual(existing, entry)
    const joined = existing && !isThere && joinedTo(existing, response, Boolean(current.ticket))
    if (joined) {
      list.change(ID, { response: joined })
      changeNext(entry, ({ comment }) => ({
        comment: bothNotes(response.comment, joined.comment, comment),
      }))
      return send({ ...entry, response: joined })
    }
    if (!existing || !(isThere || isEarlierTry(existing, entry))) {
      if (!isPassing(failure, entry)) refuse(entry, failure)
      throw failure
    }
    reply = { success: true, changes: { new: [existing] } }
  }
  const stored = toList(reply.changes?.new).find(({ questID }) => toNumber(questID) === response.questID)
  // That replaces this answer, and no longer what this one has replaced.
  changeNext(entry, () => ({ formerResponse: readResponse(stored ?? response) }))
  // It stays on show while the reply's listeners run: they may ask whether the checklist is complete.
  try {
    shown.get(item)?.accept(entry, reply, files)
  } finally {
    list.remove(ID)
  }
  return reply
}

function take(answer: NewAnswer) {
  const entry = { ...answer, ID: uuid.generate(), userID: userCore.get().ID }
  return { stored: list.add(entry), sent: queue.deliver(entry.ID) }
}

const queuedFor = (item: string) => queue.inLine(item).filter(isQueued)

/** The answers to checklists, until the server has them. */
export const answerQueue = {
  start: queue.start,
  /** The item's answers, oldest first: being sent, waiting for their turn, or queued. Reactive. */
  pendingFor: queue.inLine,
  queuedFor,
  /** False where the phone cannot keep them for its next start. Reactive. */
  get isKept(): boolean {
    return list.isKept
  },

  /** Rejects when the answer is refused, and when it has to stay queued. */
  send: (answer: NewAnswer): Promise<RespondReply> => take(answer).sent,

  /**
   * Notes the entry that was made from an answer, also if its checklist has been left since. Resolves once that is on the phone,
   * from where it goes out like any answer.
   */
  link({ response, ...answer }: NewAnswer, entry: LinkedEntry): Promise<void> {
    return take({ ...answer, response: { ...response, meta: { ...response.meta, ...entry } } }).stored
  },

  /** Sends all answers of the item. Rejects when one is refused, and when one has to stay queued. */
  sendAll: (item: string): Promise<void> =>
    queue.sendLine(item).catch((failure: unknown) => {
      const [reason = ''] = refusalTexts(failure)
      throw isFinalRefusal(failure) ? new WordedFailure(tKey(reason, 'checklist')) : failure
    }),

  /** From now on this checklist hears what becomes of the item's answers. */
  show(item: string, checklist: ShownChecklist): void {
    shown.set(item, checklist)
    void queue.start().then(() => {
      list.changeAll((entry) => entry.item === item && Boolean(entry.isRefused), { isRefused: false })
      checklist.redirect()
      queue.sendEverything()
    })
  },

  hide(item: string, checklist: ShownChecklist): void {
    if (shown.get(item) === checklist) shown.delete(item)
  },

  redirect(ID: string, response: ChecklistResponseRecord, context: AnswerContext): void {
    list.change(ID, { response, context })
  },
}
