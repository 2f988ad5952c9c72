import { t } from '@/i18n/lang'
import type { DialogRank } from '@/ui/dialogs/dialogs'
import { isLackOfNetwork } from '../http/refusals'
import { HttpFailure } from '../http/request'
import { isOnline } from '../session/connection'
import { errorHandler } from './errorHandler'

/** A form can be sent again. What an action has done has to be looked at first. */
type Sender = 'form' | 'action'

/** The request has left the phone, and no answer came: the server may have done what it asks. */
export class LostAnswer extends Error {
  override readonly name = 'LostAnswer'

  constructor(
    cause: unknown,
    readonly sender: Sender = 'form',
  ) {
    super('No answer came', { cause })
  }
}

export const lostAnswerText = ({ sender }: LostAnswer): string =>
  sender === 'action'
    ? t('No answer came, but this may have been done. Please check before you try again.', 'errorHandler')
    : t(
        'No answer came, but this may have been saved. Try again: it will not be saved twice.',
        'errorHandler',
      )

export function tellLostAnswer(failure: LostAnswer, rank?: DialogRank): void {
  errorHandler.errorMessage(failure, {
    headline: t('No connection', 'mobileApp'),
    text: lostAnswerText(failure),
    rank,
  })
}

/** A gateway has waited in vain for the server, which may still have saved. */
const isGatewayTimeout = (failure: unknown) => failure instanceof HttpFailure && failure.status === 504

/** Sends a write, and rejects with `LostAnswer` if nobody can say whether it has arrived. */
export async function sendWatched<Answer>(send: () => Promise<Answer>, sender?: Sender): Promise<Answer> {
  const mayLeave = isOnline()
  try {
    return await send()
  } catch (failure) {
    throw (mayLeave && isLackOfNetwork(failure)) || isGatewayTimeout(failure)
      ? new LostAnswer(failure, sender)
      : failure
  }
}
