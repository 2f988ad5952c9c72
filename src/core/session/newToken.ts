import { isSame } from '@/lib/collections/keepSame'
import { detached } from '@/lib/detached'
import { untilAnswered } from '@/lib/useRetries'
import { LostAnswer, sendWatched } from '../errors/lostAnswer'
import { thereIf, type Outcome } from '../errors/outcome'
import { ajax } from '../http/ajax'
import { isCorrect } from '../pin/pinApi'
import type { PinAnswer } from '../pin/pinConfig'
import { renewXSRF } from './auth'
import { sessionCheckFacts } from './clientFacts'
import type { SessionAnswer } from './sessionInfo'

let asking: Promise<void> | undefined

/** Takes the token that counts now. Resolves once there is an answer. */
function askForToken(): Promise<void> | undefined {
  detached(() => {
    asking ??= untilAnswered(async () => {
      await renewXSRF(await ajax<SessionAnswer>('user/sessionInfo.json').post(sessionCheckFacts()))
    }).finally(() => (asking = undefined))
  })
  return asking
}

/**
 * Sends a change of password, whose answer brings a new token. If that is lost, the token has to be asked for: with the old
 * one the server refuses everything.
 */
export async function sendForToken(send: () => Promise<Pick<SessionAnswer, 'xsrf_token'>>): Promise<void> {
  try {
    await renewXSRF(await sendWatched(send))
  } catch (failure) {
    if (failure instanceof LostAnswer) void askForToken()
    throw failure
  }
}

/** After a lost answer: whether the member's PIN or password is the new one that is `entered`, and still stands there. */
export async function hasChangedTo(entered: () => PinAnswer): Promise<Outcome> {
  const sent = entered()
  await askForToken()
  return thereIf((await isCorrect(sent)) && isSame(entered(), sent))
}
