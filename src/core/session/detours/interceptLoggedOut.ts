import { NO_ANSWER, type HttpAnswer } from '@/core/http/request'
import type { Interceptor } from '@/core/http/transport'
import { zubs } from '@/core/zubs/zubs'
import { rootBus } from '@/lib/rootBus'
import { noteAnswer, noteNoAnswer } from '../connection'
import { confirmationDetour } from './confirmationDetour'
import { homeDetour } from './homeDetour'
import { ipLockDetour } from './ipLockDetour'
import { loginDetour } from './loginDetour'

declare module '@/lib/rootBus' {
  interface AppEvents {
    /** The server says that the data under these keys has changed. */
    cacheUpdated: [keys: string[]]
  }
}

const LARGE_NETWORK = 1000
const RELOAD_SPREAD = 30 * 60_000

function passOnCacheHint({ headers }: HttpAnswer): void {
  const hint = headers.get('x-quivora-cache-update')
  if (!hint) return
  const announce = () => rootBus.emit('cacheUpdated', hint.split(','))
  // Thousands of phones must not all reload at the same moment.
  if (zubs.getTotalUsers() < LARGE_NETWORK) announce()
  else setTimeout(announce, Math.random() * RELOAD_SPREAD)
}

/** Turns what the server says about the session into app-wide effects. */
export const interceptLoggedOut: Interceptor = {
  onAnswer(answer, sentAt) {
    if (answer.status === 200 && answer.data) noteAnswer(sentAt)
    passOnCacheHint(answer)
  },

  onFailure(failure, sessionID) {
    if (failure.status === NO_ANSWER) noteNoAnswer()
    return (
      loginDetour(failure, sessionID) ??
      ipLockDetour(failure) ??
      confirmationDetour(failure) ??
      homeDetour(failure)
    )
  },
}
