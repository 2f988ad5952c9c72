import { unsentList } from '@/common/unsent/unsentList'
import { LostAnswer, sendWatched } from '@/core/errors/lostAnswer'
import { isFinalRefusal, isLackOfNetwork } from '@/core/http/refusals'
import { userCore } from '@/core/session/userCore'
import { t } from '@/i18n/lang'
import { lazy } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { uuid } from '@/lib/uuid'
import { toNumber } from '@/lib/wire'
import { toast } from '@/ui/toast/toast'
import type { ChecklistResponseRecord } from '../records'
import { postResponse, type RespondPayload, type RespondReply } from '../wire'
import { nowInSeconds } from './answerRules'
import { errorsOf } from './refusals'

/** What goes to the server with an answer. */
export type AnswerContext = Omit<RespondPayload, keyof ChecklistResponseRecord | 'responseTime'>

/** An answer that the member has given and the server has not taken yet. */
export interface PendingAnswer {
  ID: string
  /** Names the item whose checklist it answers. */
  item: string
  /** Whose login gave it. */
  memberID: number
  apiBase: string
  response: ChecklistResponseRecord
  context: AnswerContext
  /** When its first send failed. From then on it is queued. */
  responseTime?: number
  /** Refused while nobody saw the checklist. It waits for that, so that its quest can say why. */
  isRefused?: boolean
}

type NewAnswer = Omit<PendingAnswer, 'ID' | 'memberID'>

export type Delivery = 'underWay' | 'queued'

/** The checklist that is on show. */
export interface ShownChecklist {
  /** `ticket` is that of files which were uploaded before the checklist was opened anew. */
  contextOf(response: ChecklistResponseRecord, ticket: string | undefined): AnswerContext
  accept(entry: PendingAnswer, reply: RespondReply): void
  refuse(entry: PendingAnswer, failure: unknown): void
  /** The queue has been sent, and so has the new answer behind it, if there was one. */
  caughtUp(): void
}

const RETRY_MS = 15_000

const list = unsentList<PendingAnswer>('checklistAnswers')
/** By item, like `replays`. */
const shown = new Map<string, ShownChecklist>()
const replays = new Map<string, Promise<void>>()
/** By the answer's ID. */
const firstTries = new Map<string, Promise<unknown>>()
let nextTry: ReturnType<typeof setTimeout> | undefined

const isOwn = ({ memberID }: PendingAnswer) => memberID === userCore.get().ID
const isQueued = (entry: PendingAnswer) =>
  entry.responseTime !== undefined && !entry.isRefused && isOwn(entry)
const queuedFor = (item: string) => list.entries.filter((entry) => entry.item === item && isQueued(entry))
const change = (ID: string, fields: Partial<PendingAnswer>) => list.change((entry) => entry.ID === ID, fields)

/** The server's own copy of this answer, if it refuses only because an earlier try, whose answer was lost, had arrived. */
function arrivalIn(failure: unknown, { response, responseTime }: PendingAnswer) {
  if (!responseTime || !response.createTime) return undefined
  return errorsOf(failure)
    .map(({ data }) => data?.existingResponse)
    .find(
      (existing) =>
        existing?.state === response.state &&
        toNumber(existing.activeUserID) === response.activeUserID &&
        toNumber(existing.createTime) === response.createTime,
    )
}

async function post(entry: PendingAnswer): Promise<RespondReply> {
  const { item, apiBase, response, context, responseTime } = entry
  // Nothing may go out under the name of whoever has logged in since.
  if (!isOwn(entry)) throw new Error('The answer belongs to another login')
  const current = shown.get(item)?.contextOf(response, context.ticket) ?? context
  try {
    return await sendWatched(() => postResponse(apiBase, { ...response, ...current, responseTime }))
  } catch (failure) {
    const arrival = arrivalIn(failure, entry)
    if (arrival) return { success: true, changes: { new: [arrival] } }
    throw failure
  }
}

function accept(entry: PendingAnswer, reply: RespondReply): void {
  // It stays on show while the reply's listeners run: they may ask whether the checklist is complete.
  try {
    shown.get(entry.item)?.accept(entry, reply)
  } finally {
    list.remove(entry.ID)
  }
}

function refuse(entry: PendingAnswer, failure: unknown): void {
  const checklist = shown.get(entry.item)
  if (checklist) {
    list.remove(entry.ID)
    checklist.refuse(entry, failure)
  } else {
    change(entry.ID, { isRefused: true, responseTime: entry.responseTime ?? nowInSeconds() })
    toast.error(t('The answer could not be saved. Please try again.', 'checklist'))
  }
}

/** Whether the answer goes out again by itself. On show, the member is told of a server's failure instead. */
function isPassing(failure: unknown, item: string): boolean {
  if (failure instanceof LostAnswer || isLackOfNetwork(failure)) return true
  return !shown.has(item) && !isFinalRefusal(failure)
}

async function sendQueued(item: string): Promise<void> {
  await start()
  for (let [entry] = queuedFor(item); entry; [entry] = queuedFor(item)) {
    try {
      accept(entry, await post(entry))
    } catch (failure) {
      if (!isFinalRefusal(failure)) throw failure
      refuse(entry, failure)
    }
  }
}

/** Sends an item's queue. A call made while that runs joins it. Rejects when an answer has to stay queued. */
function replay(item: string): Promise<void> {
  const running = replays.get(item)
  if (running) return running
  const sending = sendQueued(item)
    .catch((failure: unknown) => {
      tryLater()
      throw failure
    })
    .finally(() => replays.delete(item))
  replays.set(item, sending)
  return sending
}

/** The same where nobody waits for it, so that the checklist on show has to be told. */
async function catchUp(item: string): Promise<void> {
  await replay(item)
  const isFollowed = list.entries.some((entry) => entry.item === item && firstTries.has(entry.ID))
  if (!isFollowed) shown.get(item)?.caughtUp()
}

function sendEverything(): void {
  for (const item of new Set(list.entries.filter(isQueued).map((entry) => entry.item)))
    catchUp(item).catch(() => undefined)
}

function tryLater(): void {
  nextTry ??= setTimeout(() => {
    nextTry = undefined
    sendEverything()
  }, RETRY_MS)
}

const start = lazy(async () => {
  rootBus.on('online', (online) => {
    if (online) sendEverything()
  })
  rootBus.on('readAnew', sendEverything)
  await list.restore()
  // What was under way when the app ended may have arrived or not.
  for (const { ID, responseTime, response } of list.entries)
    if (!responseTime && !firstTries.has(ID))
      change(ID, { responseTime: response.createTime ?? nowInSeconds() })
  sendEverything()
})

async function deliver(ID: string, item: string, ahead: Promise<unknown>[]): Promise<RespondReply> {
  await start()
  if (ahead.length) await Promise.allSettled(ahead)
  const followsQueue = queuedFor(item).length > 0
  if (followsQueue) {
    await replay(item).catch((failure: unknown) => {
      change(ID, { responseTime: nowInSeconds() })
      throw failure
    })
  }

  const entry = list.find(ID)
  if (!entry) throw new Error('The answer was given up')
  const reply = await post(entry).catch((failure: unknown) => {
    if (isPassing(failure, item)) {
      change(ID, { responseTime: nowInSeconds() })
      tryLater()
    } else refuse(entry, failure)
    throw failure
  })
  accept(entry, reply)
  if (followsQueue) shown.get(item)?.caughtUp()
  return reply
}

/**
 * Gets the answers to checklists to the server, once and in order. It outlives their screens and, through the store, the
 * app: what could not be sent goes out when the network is back.
 */
export const answerQueue = {
  /** Takes up what an earlier run of the app has left. */
  start,

  /** The item's answers, oldest first: being sent, waiting for their turn, or queued. Reactive. */
  pendingFor: (item: string): PendingAnswer[] =>
    list.entries.filter((entry) => entry.item === item && isOwn(entry) && !entry.isRefused),

  queuedFor,

  send(answer: NewAnswer): Promise<RespondReply> {
    const entry: PendingAnswer = { ...answer, ID: uuid.generate(), memberID: userCore.get().ID }
    const hasBacklog = queuedFor(entry.item).length > 0
    const ahead = answerQueue
      .pendingFor(entry.item)
      .filter(({ response }) => hasBacklog || response.questID === entry.response.questID)
      .flatMap(({ ID }) => firstTries.get(ID) ?? [])

    void list.add(entry)
    const attempt = deliver(entry.ID, entry.item, ahead).finally(() => firstTries.delete(entry.ID))
    firstTries.set(entry.ID, attempt)
    return attempt
  },

  replay,
  catchUp,

  /** From now on this checklist hears what becomes of the item's answers. */
  show(item: string, checklist: ShownChecklist): void {
    shown.set(item, checklist)
    void start().then(() => {
      const isWaiting = (entry: PendingAnswer) => entry.item === item && Boolean(entry.isRefused)
      if (!list.entries.some(isWaiting)) return
      list.change(isWaiting, { isRefused: false })
      catchUp(item).catch(() => undefined)
    })
  },

  hide(item: string, checklist: ShownChecklist): void {
    if (shown.get(item) === checklist) shown.delete(item)
  },

  /** The checklist was saved anew meanwhile, and its quests have other IDs. */
  redirect(ID: string, response: ChecklistResponseRecord, context: AnswerContext): void {
    change(ID, { response, context })
  },
}
