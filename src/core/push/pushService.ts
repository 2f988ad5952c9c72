import { errorReporter } from '@/core/errors/errorReporter'
import { ajax } from '@/core/http/ajax'
import { pushServerDomain } from '@/core/http/apiBase'
import { transport } from '@/core/http/transport'
import { heldSession } from '@/core/session/auth'
import { loginProcess } from '@/core/session/loginProcess'
import { userCore } from '@/core/session/userCore'
import { localStorageCache } from '@/core/store/localStorageCache'
import { debounce } from '@/lib/debounce'
import { detached } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { untilAnswered } from '@/lib/useRetries'
import { within } from '@/lib/within'
import { edition } from '@/platform/build'
import { isIosBrowser } from '@/platform/device'
import { getDeviceId } from '@/platform/deviceId'
import { badge } from '@/platform/push/badge'
import { pushFacility } from '@/platform/push/pushFacility'
import { vibration } from '@/platform/vibration'
import { pushTarget, type PushTarget } from './pushTarget'

/** What pushes need of the screens above. */
export interface PushHandlers {
  open(target: PushTarget): void
  reloadNotifications(): void
}

const REGISTER_TYPE = 'pushy'
const COOL_DOWN_MS = 2000
const TAP_DELAY_MS = 100
const RECEIVED_TOGETHER_MS = 100
const LONGEST_REMOVAL_MS = 10_000

const store = localStorageCache('')
/** Set while the server may still be sending this phone the pushes of a member who has logged out. */
const OWED_REMOVAL = 'owedPushRemoval'

let registerID: string | undefined
let isCoolingDown = false

function errorHandler(error: unknown): undefined {
  // The token lets its holder address this phone, so it stays out of logs and reports.
  const facts = {
    error,
    isIos: isIosBrowser(),
    type: REGISTER_TYPE,
    registerID: Boolean(registerID),
    appType: edition.appType,
  }
  console.error('Error during push notification init!!', facts)
  errorReporter.report(error, 'Error during push notification init', facts)
}

function initialize(): void {
  pushFacility.setHost(pushServerDomain.get())
  pushFacility.start()
}

/** Nobody waits for these requests, and the next login or the server's hint repeats a lost one. */
function tellServer(action: string, data: object): Promise<boolean> {
  return ajax(`pushService/${action}`)
    .post({ type: REGISTER_TYPE, registerID, ...data })
    .then(
      () => true,
      () => false,
    )
}

/** Still under way. */
let registration: Promise<boolean> | undefined

async function register(): Promise<void> {
  if (isCoolingDown) return
  isCoolingDown = true
  setTimeout(() => (isCoolingDown = false), COOL_DOWN_MS)

  const token = await pushFacility.getToken().catch(errorHandler)
  if (!token) return
  registerID = token
  // First, since it would take the new member off as well.
  await within(LONGEST_REMOVAL_MS, payRemoval())
  const session = heldSession()
  if (!session) return
  const facts = { appType: edition.appType, deviceID: getDeviceId() }
  registration = tellServer('registerMobileClient', facts).finally(() => (registration = undefined))
  if ((await registration) && heldSession() === session) store.removeItem(OWED_REMOVAL)
}

let removal: Promise<boolean> | undefined

/** Whether nothing is owed any more. */
async function payRemoval(): Promise<boolean> {
  if (!(await store.getItem(OWED_REMOVAL))) return true
  // What the server takes later would count.
  if (registration) await within(LONGEST_REMOVAL_MS, registration)
  // With the token at hand the request leaves at once, ahead of the one that ends the session.
  registerID ??= await pushFacility.getToken().catch(errorHandler)
  if (!registerID) return false
  removal ??= tellServer('removeMobileClient', {}).finally(() => (removal = undefined))
  const isPaid = await removal
  if (isPaid) store.removeItem(OWED_REMOVAL)
  return isPaid
}

/** Also after a logout without a network, and by the next run of the app. A registration that comes first ends it. */
function payUntilDone(): void {
  detached(() => {
    void untilAnswered(async () => {
      if (!(await payRemoval())) throw new Error('The phone is still registered')
    })
  })
}

function followTaps(handlers: PushHandlers): void {
  pushFacility.onTapped((data) => {
    const target = pushTarget(data)
    if (target) void loginProcess().then(() => setTimeout(() => handlers.open(target), TAP_DELAY_MS))
  })
}

function followReceived(handlers: PushHandlers): void {
  // All that came during the night is reported at once.
  const tell = debounce(() => {
    handlers.reloadNotifications()
    vibration.vibrate(100)
  }, RECEIVED_TOGETHER_MS)
  pushFacility.onReceived(tell)
}

export const pushService = {
  /** A start-up step, for when the phone is ready. Without the push facility it does nothing. */
  start(handlers: PushHandlers): void {
    if (!pushFacility.isAvailable) return
    initialize()
    rootBus.on('countryCodeChange', initialize)

    payUntilDone()
    followTaps(handlers)

    rootBus.on('loginComplete', () => void register())
    rootBus.once('loginComplete', () => followReceived(handlers))
    rootBus.on('logoutProcess', () => {
      void store.setItem(OWED_REMOVAL, true, { protect: true })
      payUntilDone()
      badge.set(0)
    })
    transport.intercept({
      onAnswer({ headers }) {
        if (headers.has('x-reregister-push')) void register()
      },
    })
  },

  /** Shows the number of unread notifications on the app's icon, for a member who wants that. */
  updateBadge(count: number): void {
    if (pushFacility.isAvailable) badge.set(userCore.get().iconCounter ? count : 0)
  },
}
