import { activity } from '@/core/session/activity'
import { userCore } from '@/core/session/userCore'
import { zubGlobals } from '@/core/zubs/zubGlobals'
import { zubs } from '@/core/zubs/zubs'
import { t } from '@/i18n/lang'
import { lazy } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { stopwatch } from '@/lib/stopwatch'
import { unlessDismissed } from '@/ui/dialogs/DialogDismissed'
import { idleLimit } from './lockRule'
import { pinModal } from './pinModal'

const COOL_DOWN_MS = 5000

let pinModalOpen = false
let isCoolingDown = () => false
/** Kept until the member has unlocked: cached settings may not know yet that the zub has switched the lock on. */
let isForced = false

async function check(hasReturned = false): Promise<void> {
  const member = userCore.get()
  const { zub } = zubGlobals
  if (pinModalOpen || isCoolingDown() || !userCore.isLoggedIn() || !zub) return
  const limit = idleLimit(zub, zubs.getUser2Groups(member.ID))
  if (limit === null) return
  // Without a limit every return counts, but not a refresh of the settings while the member is at work.
  const isIdle = limit ? activity.idleTime() > limit : hasReturned
  if (!isForced && !isIdle) return

  pinModalOpen = true
  const answer = await unlessDismissed(
    pinModal.open({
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
    }),
  )
  pinModalOpen = false
  isForced = !answer && userCore.isLoggedIn()
  if (answer) pinCheck.doCoolDown()
  else await check()
}

const followSettings = lazy(() => rootBus.on('zubGlobalsUpdated', () => void check()))

/** The lock with which a zub protects a phone that has been left lying around. */
export const pinCheck = {
  /** Locks the app if the member has been idle for too long or, when forced, if the lock applies to them at all. */
  run(force = false): void {
    isForced ||= force
    followSettings()
    void check(true)
  },

  doCoolDown(ms = COOL_DOWN_MS): void {
    const sinceThen = stopwatch()
    isCoolingDown = () => sinceThen() < ms
  },
}
