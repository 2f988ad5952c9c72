import { ref } from 'vue'
import { LostAnswer, sendWatched } from '@/core/errors/lostAnswer'
import { HttpFailure } from '@/core/http/request'

export const hasExpired = (failure: unknown): boolean =>
  failure instanceof HttpFailure && failure.field('error') === 'invalidTicket'

/**
 * Holds the ticket that names an upload session, and fetches it on first use. With each fetch `onRequest` uploads again what
 * went with a ticket that was given up.
 */
export function createTicket(
  fetchTicket: () => Promise<string>,
  given: string | null | undefined,
  onRequest: () => void,
) {
  const latest = ref<string | null>()
  /**
   * `latest` has expired, or may hold files that this phone has not heard of. A save with it could attach a file twice, or one
   * that the member has removed.
   */
  const isGivenUp = ref(false)
  let request: Promise<string> | undefined
  take(given)

  /** What a save may send: null once `latest` was given up. */
  const current = () => (isGivenUp.value ? null : latest.value)

  function take(ticket: string | null | undefined): void {
    latest.value = ticket
    request = ticket ? Promise.resolve(ticket) : undefined
    isGivenUp.value = false
  }

  function get(): Promise<string> {
    if (isGivenUp.value) take(null)
    if (request) return request
    const mine: Promise<string> = fetchTicket().then(
      (ticket) => {
        if (request === mine) latest.value = ticket
        return ticket
      },
      (cause: unknown) => {
        if (request === mine) request = undefined
        throw new Error('could not get ticket', { cause })
      },
    )
    request = mine
    onRequest()
    return mine
  }

  /** Does nothing if another request has renewed the ticket already: a third one would strand the file of the second. */
  function giveUp(ticket: string): void {
    if (latest.value === ticket) isGivenUp.value = true
  }

  /** Gives the ticket up if it has expired, or if the answer to `send` was lost. */
  async function watch<Answer>(ticket: string, send: () => Promise<Answer>): Promise<Answer> {
    try {
      return await sendWatched(send)
    } catch (failure) {
      const isLost = failure instanceof LostAnswer
      if (isLost || hasExpired(failure)) giveUp(ticket)
      throw isLost ? failure.cause : failure
    }
  }

  /** Sends with the ticket, and once more with a new one if it has expired. */
  async function sendWith<Answer>(
    send: (ticket: string) => Promise<Answer>,
    mayRenew = true,
  ): Promise<Answer> {
    const ticket = await get()
    try {
      const answer = await watch(ticket, () => send(ticket))
      if (current() !== ticket) throw new Error('Its ticket was replaced meanwhile')
      return answer
    } catch (failure) {
      if (hasExpired(failure) && mayRenew) return sendWith(send, false)
      throw failure
    }
  }

  return {
    latest,
    current,
    get,
    take,
    giveUp,
    watch,
    sendWith,
  }
}
