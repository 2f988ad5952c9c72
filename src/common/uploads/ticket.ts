import { ref } from 'vue'
import { HttpFailure } from '@/core/http/request'

/** Holds the ticket that names an upload session. It is fetched when first needed, and then only once. */
export function createTicket(
  fetchTicket: () => Promise<string>,
  given: string | null | undefined,
  onExpired: () => void,
) {
  const current = ref(given)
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
  }

  /** Sends with the ticket, and once more with a new one when the server no longer knows it. */
  async function renewing<Answer>(send: (ticket: string) => Promise<Answer>): Promise<Answer> {
    const ticket = await get()
    try {
      return await send(ticket)
    } catch (failure) {
      if (!(failure instanceof HttpFailure) || failure.field('error') !== 'invalidTicket') throw failure
      // Another request may have renewed it already; a third ticket would strand that one's file.
      if (current.value === ticket) {
        forget()
        onExpired()
      }
      return send(await get())
    }
  }

  return { current, get, forget, renewing }
}
