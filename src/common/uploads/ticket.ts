import { ref } from 'vue'
import { LostAnswer, sendWatched } from '@/core/errors/lostAnswer'
import { HttpFailure } from '@/core/http/request'

export const hasExpired = (failure: unknown): boolean =>
  failure instanceof HttpFailure && failure.field('error') === 'invalidTicket'

/**
 * Holds the ticket that names an upload session. It is fetched when first needed, and then only once. `onRequest` does again
 * what was done under one that has been given up.
 */
export function createTicket(
  fetchTicket: () => Promise<string>,
  given: string | null | undefined,
  onRequest: () => void,
) {
  const latest = ref<string | null>()
  /**
   * The server no longer knows it, or it may hold more than this phone knows of. What is saved with it could be there twice,
   * or against the member's will.
   */
  const isGivenUp = ref(false)
  let request: Promise<string> | undefined
  take(given)

  /** For a save. */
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

  /** Another request may have renewed it already: a third ticket would strand that one's file. */
  function giveUp(ticket: string): void {
    if (latest.value === ticket) isGivenUp.value = true
  }

  /** Sends with the ticket, and once more with a new one when the server no longer knows it. */
  async function sendWith<Answer>(
    send: (ticket: string) => Promise<Answer>,
    mayRenew = true,
  ): Promise<Answer> {
    const ticket = await get()
    try {
      const answer = await sendWatched(() => send(ticket))
      if (current() !== ticket) throw new Error('Its ticket was replaced meanwhile')
      return answer
    } catch (failure) {
      const isLost = failure instanceof LostAnswer
      const mustRenew = hasExpired(failure)
      if (isLost || mustRenew) giveUp(ticket)
      if (mustRenew && mayRenew) return sendWith(send, false)
      throw isLost ? failure.cause : failure
    }
  }

  return {
    latest,
    current,
    get,
    take,
    giveUp,
    sendWith,
  }
}
