import { activity } from '@/core/session/activity'
import { userCore } from '@/core/session/userCore'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { lazy } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { stopwatch } from '@/lib/stopwatch'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import type { DialogHandle } from '@/ui/dialogs/dialogs'
import { noteArrival } from '@/ui/gestures/meantTaps'
import { idleLimit } from './lockRule'
import type { PinAnswer } from './pinConfig'
import { pinModal } from './pinModal'

const COOL_DOWN_MS = 5000
const LONGEST_AIM_MS = 600
/** A start after a login takes no longer. */
const LONGEST_START_MS = 60_000
/** In the storage of the page, which outlasts only its reload. */
const LOGIN_KEY = 'lastLogin'

let lock: DialogHandle<PinAnswer> | undefined
let isCoolingDown = () => false
/** Kept until the member has unlocked: cached settings may not know yet that the zub has switched the lock on. */
let isForced = false

async function check(hasReturned = false): Promise<void> {
  const member = userCore.get()
  const { zub } = zubGlobals
  if (lock || isCoolingDown() || !userCore.isLoggedIn() || !zub) return
  const limit = idleLimit(zub, zubs.getUser2Groups(member.ID))
  if (limit === null) return
  // Without a limit every return counts, but not a refresh of the settings while the member is at work.
  const isIdle = limit ? activity.idleTime() > limit : hasReturned
  if (!isForced && !isIdle) return

  lock = pinModal.open({
    headline: () => '',
    subTitle: () => t('Input pin to unlock', 'user'),
    passwordPossible: true,
    onlyPwd: member.mobilePinNotSet,
    cannotCancel: true,
    canLogout: true,
    darkroomMode: true,
    autoCheckPin: true,
    rank: 'lock',
    showZub: zub,
    showUser: member,
  })
  const answer = await unlessDismissed(lock)
  lock = undefined
  isForced = !answer && userCore.isLoggedIn()
  if (!answer) return check()
  pinCheck.doCoolDown()
  // The last digit has opened it, and the finger may be on its way to "Confirm".
  void noteArrival([document.body], LONGEST_AIM_MS)
}

/** Whether the app has just started anew with whoever has logged in. */
function startsWithLogin(): boolean {
  const time = Number(sessionStorage.getItem(LOGIN_KEY))
  sessionStorage.removeItem(LOGIN_KEY)
  return Math.abs(Date.now() - time) < LONGEST_START_MS
}

const followSettings = lazy(() => rootBus.on('zubGlobalsUpdated', () => void check()))

/** The lock with which a zub protects a phone that has been left lying around. */
export const pinCheck = {
  /** Locks the app if the member has been idle for too long or, when forced, if the lock applies to them at all. */
  run(force = false): void {
    followSettings()
    if (force && startsWithLogin()) pinCheck.doCoolDown()
    else isForced ||= force
    void check(true)
  },

  /** A login proves as much as the PIN. */
  unlock(password: string): void {
    lock?.close({ password })
    pinCheck.doCoolDown()
  },

  /** The same if the app starts anew after the login. */
  unlockNextStart(): void {
    sessionStorage.setItem(LOGIN_KEY, String(Date.now()))
  },

  doCoolDown(ms = COOL_DOWN_MS): void {
    const sinceThen = stopwatch()
    isCoolingDown = () => sinceThen() < ms
  },
}
