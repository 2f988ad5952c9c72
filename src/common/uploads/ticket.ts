import { ref } from 'vue'
import { LostAnswer, sendWatched } from '@/core/errors/lostAnswer'
import { HttpFailure } from '@/core/http/request'

/**
 * Holds the ticket that names an upload session. It is fetched when first needed, and then only once. `onReplaced` does
 * again what was done under a ticket that is given up.
 */
export function createTicket(
  fetchTicket: () => Promise<string>,
  given: string | null | undefined,
  onReplaced: () => void,
) {
  const current = ref(given)
  /** It may hold more than this phone knows of. What is saved with it could be there twice, or against the member's will. */
  const isInDoubt = ref(false)
  let request = given ? Promise.resolve(given) : undefined

  function get(): Promise<string> {
    if (request) return request
    const mine: Promise<string> = fetchTicket().then(
      (ticket) => {
        if (request === mine) current.value = ticket
        return ticket
      },
      (cause: unknown) => {
        if (request === mine) request = undefined
        throw new Error('could not get ticket', { cause })
      },
    )
    return (request = mine)
  }

  function forget(): void {
    current.value = null
    request = undefined
    isInDoubt.value = false
  }

  function replace(): void {
    forget()
    onReplaced()
  }

  /** Gives up a ticket that is in doubt. */
  function settle(): void {
    if (isInDoubt.value) replace()
  }

  /** For what is to be saved. */
  function getSound(): Promise<string> {
    settle()
    return get()
  }

  function doubt(ticket: string): void {
    if (current.value === ticket) isInDoubt.value = true
  }

  async function watched<Answer>(send: (ticket: string) => Promise<Answer>, ticket: string): Promise<Answer> {
    try {
      return await sendWatched(() => send(ticket))
    } catch (failure) {
      if (!(failure instanceof LostAnswer)) throw failure
      doubt(ticket)
      throw failure.cause
    }
  }

  /** Sends with the ticket, and once more with a new one when the server no longer knows it. */
  async function renewing<Answer>(send: (ticket: string) => Promise<Answer>): Promise<Answer> {
    const ticket = await getSound()
    try {
      return await watched(send, ticket)
    } catch (failure) {
      if (!(failure instanceof HttpFailure) || failure.field('error') !== 'invalidTicket') throw failure
      // Another request may have renewed it already; a third ticket would strand that one's file.
      if (current.value === ticket) replace()
      return watched(send, await get())
    }
  }

  return { current, isInDoubt, get, getSound, forget, settle, doubt, renewing }
}
