import { shallowRef } from 'vue'
import { rootBus } from '@/lib/rootBus'
import { isRecord } from '@/lib/wire'
import { RefusedError } from '../http/answers'
import { isLackOfNetwork } from '../http/refusals'
import { HttpFailure, type HttpRequest } from '../http/request'
import { transport } from '../http/transport'
import { isOnline } from '../session/connection'

/**
 * A `form` makes what its list shows, so that it is not made twice, and a `change` is looked up in its item. What has come of an `action`, or
 * of what is `unlisted`, the member has to see for themselves.
 */
export type Sender = 'form' | 'unlisted' | 'change' | 'action'

/** An item's buttons wait for what is done with it, and the answer may never come. A form can be left on its way. */
const LONGEST_WAIT_MS = 30_000

/** The request has left the phone, and no answer came: the server may have done what it asks. */
export class LostAnswer extends Error {
  override readonly name = 'LostAnswer'
  /** Known once the app has found out. Whoever has told the member of the lost answer before that follows it. */
  readonly isDone = shallowRef<boolean>()

  constructor(
    cause: unknown,
    readonly sender: Sender = 'form',
  ) {
    super('No answer came', { cause })
  }
}

/**
 * A gateway speaks for the server, which has died on the way or was waited for in vain, or the answer was cut off or is empty. The
 * server may have saved all the same. Its own faults come as a record.
 */
function isNoWord(failure: unknown): boolean {
  if (failure instanceof RefusedError) return failure.data === ''
  if (!(failure instanceof HttpFailure)) return false
  const { status, data } = failure
  return status === 504 || Math.floor(status / 100) === 2 || (status >= 500 && !isRecord(data))
}

/** Nobody can say what the server makes of it. It may have been the hotel's wifi that has answered in its place. */
export const isUnanswered = (failure: unknown): boolean => isLackOfNetwork(failure) || isNoWord(failure)

/**
 * Tells when the server refuses a write for want of a session, and when that is sent again after a new login. The first request that
 * leaves the phone speaks for the whole write: what comes after it is refused as well, or has something to go back on.
 */
function watchRefusal(tell: (isRefused: boolean) => unknown): () => void {
  let first: HttpRequest | undefined
  return transport.intercept({
    onSend(request) {
      if (request === first) tell(false)
      else if (request.method !== 'GET') first ??= request
    },
    onFailure({ status, config }) {
      if (status === 401 && config === first) tell(true)
      return undefined
    },
  })
}

/**
 * Sends a write, and rejects with `LostAnswer` if nobody can say whether it has arrived. `onRefusal` hears meanwhile whether it is known
 * not to have.
 */
export async function sendWatched<Answer>(
  send: () => Promise<Answer>,
  sender: Sender = 'form',
  onRefusal: (isRefused: boolean) => unknown = () => undefined,
): Promise<Answer> {
  let mayLeave = isOnline()
  // The network may return while the request is on its way.
  const stopListening = rootBus.on('online', () => (mayLeave = true))
  const stopWatching = watchRefusal(onRefusal)
  try {
    const isOfItem = sender === 'change' || sender === 'action'
    return await transport.sendWithin(isOfItem ? LONGEST_WAIT_MS : undefined, send)
  } catch (failure) {
    throw (mayLeave && isLackOfNetwork(failure)) || isNoWord(failure)
      ? new LostAnswer(failure, sender)
      : failure
  } finally {
    stopListening()
    stopWatching()
  }
}
