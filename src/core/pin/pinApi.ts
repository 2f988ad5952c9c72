/*
 * Asks the server about a PIN or a password, each at its own endpoint; a failed request is left to
 * the caller.
 */
import { ajax } from '@/core/http/ajax'
import { toFlag, type WireFlag } from '@/lib/wire'
import type { PinAnswer } from './pinConfig'

/** Whether the PIN or password is the current member's. */
export async function isCorrect(answer: PinAnswer): Promise<boolean> {
  if ('pin' in answer) {
    return toFlag(
      (await ajax<{ pinCorrect?: WireFlag }>('user/checkPin').post({ pin: answer.pin })).pinCorrect,
    )
  }
  return toFlag(
    (await ajax<{ istrue?: WireFlag }>('user/checkPwd.json').post({ pwd: answer.password })).istrue,
  )
}
