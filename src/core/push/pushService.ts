import { errorReporter } from '@/core/errors/errorReporter'
import { ajax } from '@/core/http/ajax'
import { pushServerDomain } from '@/core/http/apiBase'
import { transport } from '@/core/http/transport'
import { userCore } from '@/core/session/userCore'
import { rootBus } from '@/lib/rootBus'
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

async function register(): Promise<void> {
  if (isCoolingDown) return
  isCoolingDown = true
  setTimeout(() => (isCoolingDown = false), COOL_DOWN_MS)

  const token = await pushFacility.getToken().catch(errorHandler)
  if (!token) return
  registerID = token
  await tellServer('registerMobileClient', { appType: edition.appType, deviceID: getDeviceId() })
}

async function unregister(): Promise<void> {
  // With the token at hand the request leaves at once, ahead of the one that ends the session.
  registerID ??= await pushFacility.getToken().catch(errorHandler)
  if (registerID && (await tellServer('removeMobileClient', {}))) registerID = undefined
}

function listen(handlers: PushHandlers): void {
  pushFacility.onReceived(() => {
    handlers.reloadNotifications()
    vibration.vibrate(100)
  })
  pushFacility.onTapped((data) => {
    const target = pushTarget(data)
    if (target) setTimeout(() => handlers.open(target), TAP_DELAY_MS)
  })
}

export const pushService = {
  /** A start-up step, for when the phone is ready. Without the push facility it does nothing. */
  start(handlers: PushHandlers): void {
    if (!pushFacility.isAvailable) return
    initialize()
    rootBus.on('countryCodeChange', initialize)

    rootBus.on('loginComplete', () => void register())
    // The facility keeps the tap that started the app until there is a listener, and so until the login.
    rootBus.once('loginComplete', () => listen(handlers))
    rootBus.on('logoutProcess', () => {
      void unregister()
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
