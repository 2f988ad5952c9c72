import { effectScope } from 'vue'
import { useRetries } from '@/lib/useRetries'
import { LostAnswer, sendWatched } from '../errors/lostAnswer'
import { ajax } from '../http/ajax'
import { isCorrect } from '../pin/pinApi'
import type { PinAnswer } from '../pin/pinConfig'
import { renewXSRF } from './auth'
import { sessionCheckFacts } from './clientFacts'
import type { SessionAnswer } from './sessionInfo'

let asking: Promise<SessionAnswer> | undefined

/** What the server says of the session now, with the token that counts. Goes on asking until there is an answer. */
function askForToken(): Promise<SessionAnswer> {
  asking ??= new Promise<SessionAnswer>((resolve) => {
    const scope = effectScope(true)
    scope.run(() => {
      const retries = useRetries(ask)
      async function ask(): Promise<void> {
        try {
          const answer = await ajax<SessionAnswer>('user/sessionInfo.json').post(sessionCheckFacts())
          await renewXSRF(answer)
          scope.stop()
          resolve(answer)
        } catch {
          retries.hasFailed()
        }
      }
      void ask()
    })
  }).finally(() => (asking = undefined))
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

/** After a lost answer: whether the member's PIN or password is the new one. */
export async function hasChangedTo(secret: PinAnswer): Promise<true | undefined> {
  await askForToken()
  return (await isCorrect(secret)) || undefined
}
