import { isUnanswered } from '@/core/errors/lostAnswer'
import { ajax } from '@/core/http/ajax'
import { isRefusal } from '@/core/http/answers'
import { HttpFailure, NO_ANSWER } from '@/core/http/request'
import { toUser, type UserRecord } from '@/core/members/records'
import { appHistory } from '@/core/navigation/appHistory'
import { hasLock } from '@/core/pin/lockRule'
import { pinCheck } from '@/core/pin/pinCheck'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { detached } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { useRetries } from '@/lib/useRetries'
import { within } from '@/lib/within'
import { toFlag } from '@/lib/wire'
import {
  clearAuth,
  forgetEndedSession,
  getSettings,
  heldSession,
  setAuth,
  type HeldSession,
  type StoredSettings,
} from './auth'
import { sessionCheckFacts } from './clientFacts'
import { noteServerReached } from './connection'
import { askToConfirmStep } from './detours/confirmationDetour'
import { askToLogInAgain } from './detours/loginDetour'
import { checkIfOutDated, completeFollowUp, openStartScreen } from './entryRoutes'
import { reportProgress } from './events'
import { initSession } from './initSession'
import { failureReasons, LoginFailure, reasonOf } from './LoginFailure'
import { isMember, toBanner, type FollowUp, type SessionAnswer } from './sessionInfo'
import { followHome } from './upkeep/baseDataRefresher'

/** The reason is empty when there was no session to resume. */
export type AutoLoginOutcome = { loggedIn: true } | { loggedIn: false; reason: string }

/** For each answer of the server. Then the app starts from what it has stored, as without a network. */
const LONGEST_WAIT_MS = 5000

let outcome: Promise<AutoLoginOutcome> | undefined

/** Null when the server cannot be asked; the app then starts from what it has stored. */
async function checkSession(): Promise<SessionAnswer | null> {
  try {
    const answer = await ajax<SessionAnswer | null>('user/sessionInfo.json').post(sessionCheckFacts())
    reportProgress({ set: 40 })
    return answer
  } catch (error) {
    if (error instanceof HttpFailure && error.status === NO_ANSWER) noteServerReached(false)
    return null
  }
}

const hasEnded = (answer: SessionAnswer) => isRefusal(answer) || answer.user === false

function renewAuth(stored: StoredSettings, answer: SessionAnswer, member: UserRecord): void {
  const banner = toBanner(answer.annoyBanner)
  if (banner) rootBus.emit('annoyBannerVisible', banner)
  const { sessionIDHash = stored.sessionIDHash, xsrf_token = stored.xsrf_token } = answer
  setAuth({ sessionID: stored.sessionID, sessionIDHash, xsrf_token }, member, true)
}

/** What the server asks of the member before they may go on. A new PIN is set only after a login. */
function stepDue(answer: SessionAnswer | null | undefined): FollowUp | undefined {
  const step = answer?.info
  return step === 'acceptionRequired' || step === 'reconfirmPrivacy' ? step : undefined
}

/** An answer that comes after the start finds the member at work, and leaves their screen as it is. */
async function adoptLate(
  stored: StoredSettings,
  session: HeldSession | undefined,
  answer: SessionAnswer | null,
): Promise<void> {
  if (!answer || heldSession() !== session) return
  if (hasEnded(answer)) await askToLogInAgain()
  if (!answer.success || !isMember(answer.user)) return
  renewAuth(stored, answer, toUser(answer.user))
  followHome(answer.user)
  const step = stepDue(answer)
  if (step) await askToConfirmStep(step)
  if (checkIfOutDated(answer) && toFlag(answer.appVersions?.forceUpdate)) await openStartScreen(answer)
}

function adoptConfirmation(stored: StoredSettings, answer: SessionAnswer, member: UserRecord): void {
  appHistory.setUserDefinedStartPageWhenNoOtherStartupPageIsSet(member)
  renewAuth(stored, answer, member)
  if (answer.info === 'acceptionRequired') appHistory.setStartupUrl('/home')
}

/**
 * Whether a step may open before the session is there. Where the zub has the lock, whoever has restarted the phone must first
 * show who they are. What is stored may be older than the lock, so this asks the server, and takes silence for a lock.
 */
async function isWithoutLock(): Promise<boolean> {
  const settings = zubGlobals.refresh().then(
    () => zubGlobals.zub,
    () => undefined,
  )
  const zub = await within(LONGEST_WAIT_MS, settings)
  return zub !== undefined && !hasLock(zub)
}

/** A phone that lacks the base data needs a network for them, and no login. */
async function resumeOnceOnline(): Promise<void> {
  noteServerReached(false)
  await new Promise((resolve) => detached(() => useRetries(() => resolve(undefined)).hasFailed()))
  await resumeSession()
}

async function resumeSession(): Promise<void> {
  reportProgress({ set: 20 })
  const stored = await getSettings()
  if (!stored?.stay_logged_in || !stored.user?.ID) throw new LoginFailure('')

  reportProgress({ set: 30 })
  let member = stored.user
  setAuth(stored, member, true)
  const session = heldSession()

  const check = checkSession()
  const answer = await within(LONGEST_WAIT_MS, check)
  if (heldSession() !== session) throw new LoginFailure('')
  if (answer && hasEnded(answer)) {
    await forgetEndedSession()
    await clearAuth()
    rootBus.emit('logoutProcess')
    throw new LoginFailure(failureReasons.sessionEnded)
  }
  if (answer?.success && isMember(answer.user)) {
    member = toUser(answer.user)
    adoptConfirmation(stored, answer, member)
  }

  let step = stepDue(answer)
  if (step && (await isWithoutLock())) {
    rootBus.emit('loginInterupt')
    member = await completeFollowUp(step, member)
    step = undefined
  }

  try {
    await initSession(member)
  } catch (cause) {
    if (cause instanceof LoginFailure && isUnanswered(cause.cause)) return resumeOnceOnline()
    // The server gives nothing before the step, and only a login can come before that.
    throw step ? new LoginFailure('', { cause }) : cause
  }
  pinCheck.run(true)
  // Above the first screen, and so behind the lock.
  if (step) askToConfirmStep(step).catch(() => undefined)
  void openStartScreen(answer)
  if (answer === undefined) check.then((late) => adoptLate(stored, session, late)).catch(() => undefined)
}

function fail(error: unknown): AutoLoginOutcome {
  const reason = reasonOf(error)
  rootBus.emit('loginFailed', { reason })
  return { loggedIn: false, reason }
}

export const autoLogin = {
  /**
   * Resumes the stored session, asks for the PIN where the zub wants it, and opens the start screen. It never
   * rejects. The page does it once, and tells all who ask how it ended.
   */
  run(): Promise<AutoLoginOutcome> {
    outcome ??= resumeSession().then((): AutoLoginOutcome => ({ loggedIn: true }), fail)
    return outcome
  },
}
