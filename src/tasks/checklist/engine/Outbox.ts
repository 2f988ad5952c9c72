import { shallowReactive } from 'vue'
import { isFinalRefusal, isLackOfNetwork } from '@/core/http/refusals'
import { holdPage } from '@/shell/form/holdPage'
import type { ChecklistResponseRecord } from '../records'
import type { RespondReply } from '../wire'
import { nowInSeconds } from './answerRules'

/** An answer that the member has given and the server has not taken yet. */
export interface PendingAnswer {
  response: ChecklistResponseRecord
  /** When its first send failed. From then on it is queued. */
  responseTime?: number
}

export type Delivery = 'underWay' | 'queued'

/** The interface for which the outbox works. */
export interface Courier {
  post(entry: PendingAnswer): Promise<RespondReply>
  accept(entry: PendingAnswer, reply: RespondReply): void
  refuse(entry: PendingAnswer, failure: unknown): void
  /** The queue has been sent, and after it a new answer. */
  caughtUp(): void
}

/**
 * Gets answers to the server once and in order. It outlives an interface: when the item is read again, the new
 * interface becomes its courier and everything under way goes on.
 */
export class Outbox {
  /** Oldest first: being sent, waiting for their turn, or queued. */
  readonly pending = shallowReactive<PendingAnswer[]>([])
  readonly #firstTries = new Map<PendingAnswer, Promise<unknown>>()
  #replay?: Promise<void>

  constructor(public courier: Courier) {}

  get queued(): PendingAnswer[] {
    return this.pending.filter((entry) => entry.responseTime !== undefined)
  }

  deliveryOf(questID: number | undefined): Delivery | undefined {
    const latest = this.pending.findLast(({ response }) => response.questID === questID)
    return latest && (latest.responseTime === undefined ? 'underWay' : 'queued')
  }

  send(response: ChecklistResponseRecord): Promise<RespondReply> {
    const entry = shallowReactive<PendingAnswer>({ response })
    const hasBacklog = this.queued.length > 0
    const ahead = [...this.#firstTries]
      .filter(([other]) => hasBacklog || other.response.questID === response.questID)
      .map(([, attempt]) => attempt)

    this.pending.push(entry)
    const attempt = this.#deliver(entry, ahead).finally(() => this.#firstTries.delete(entry))
    this.#firstTries.set(entry, attempt)
    holdPage(attempt)
    return attempt
  }

  /** Resolves once every answer that is under way has been taken, refused or queued. */
  async whenTried(): Promise<void> {
    await Promise.allSettled(this.#firstTries.values())
  }

  /** Sends the queue. A call made while that runs joins it. Rejects when an answer has to stay queued. */
  replay(): Promise<void> {
    return (this.#replay ??= this.#sendQueued().finally(() => (this.#replay = undefined)))
  }

  async #deliver(entry: PendingAnswer, ahead: Promise<unknown>[]): Promise<RespondReply> {
    if (ahead.length) await Promise.allSettled(ahead)
    const followsQueue = this.queued.length > 0
    if (followsQueue) {
      await this.replay().catch((failure: unknown) => {
        entry.responseTime = nowInSeconds()
        throw failure
      })
    }

    const reply = await this.courier.post(entry).catch((failure: unknown) => {
      if (isLackOfNetwork(failure)) entry.responseTime = nowInSeconds()
      else this.#refuse(entry, failure)
      throw failure
    })
    this.#accept(entry, reply)
    if (followsQueue) this.courier.caughtUp()
    return reply
  }

  async #sendQueued(): Promise<void> {
    for (let [entry] = this.queued; entry; [entry] = this.queued) {
      try {
        this.#accept(entry, await this.courier.post(entry))
      } catch (failure) {
        if (!isFinalRefusal(failure)) throw failure
        this.#refuse(entry, failure)
      }
    }
  }

  #accept(entry: PendingAnswer, reply: RespondReply): void {
    // It stays on show while the reply's listeners run: they may ask whether the checklist is complete.
    try {
      this.courier.accept(entry, reply)
    } finally {
      this.pending.splice(this.pending.indexOf(entry), 1)
    }
  }

  #refuse(entry: PendingAnswer, failure: unknown): void {
    this.pending.splice(this.pending.indexOf(entry), 1)
    this.courier.refuse(entry, failure)
  }
}
