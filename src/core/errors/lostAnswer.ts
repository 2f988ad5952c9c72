import { t } from '@/i18n/lang'
import { isLackOfNetwork } from '../http/refusals'
import { HttpFailure } from '../http/request'
import { isOnline } from '../session/connection'
import { errorHandler } from './errorHandler'

/** The request has left the phone, and no answer came: the server may have saved what it holds. */
export class LostAnswer extends Error {
  override readonly name = 'LostAnswer'

  constructor(cause: unknown) {
    super('No answer came', { cause })
  }
}

export function tellLostAnswer(failure: LostAnswer): void {
  errorHandler.errorMessage(failure, {
    headline: t('No connection', 'mobileApp'),
    text: t(
      'No answer came, but this may have been saved. Try again: it will not be saved twice.',
      'errorHandler',
    ),
  })
}

/** A gateway has waited in vain for the server, which may still have saved. */
const isGatewayTimeout = (failure: unknown) => failure instanceof HttpFailure && failure.status === 504

/** Sends a write, and rejects with `LostAnswer` if nobody can say whether it has arrived. */
export async function sendWatched<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  const mayLeave = isOnline()
  try {
    return await send()
  } catch (failure) {
    throw (mayLeave && isLackOfNetwork(failure)) || isGatewayTimeout(failure)
      ? new LostAnswer(failure)
      : failure
  }
}
