/*
 * Starts the app in one synchronous pass: history and routes first, then core, session, shell and
 * areas. Nothing here is awaited; connectPhone, for one, leaves the start of pushes to
 * onInit.ready. The import of itemChanges binds no name and is there for its side effects alone.
 */
import { startFigures } from '@/analytics/startFigures'
import { startReports } from '@/analytics/reports/startReports'
import { startSharedFiles } from '@/common/uploads/sources/startSharedFiles'
import { watchForUncaughtErrors } from '@/core/errors/uncaughtErrors'
import { mayLoad } from '@/core/files/fileAddress'
import { transport } from '@/core/http/transport'
import { appHistory } from '@/core/navigation/appHistory'
import { pinModal } from '@/core/pin/pinModal'
import { interceptLoggedOut } from '@/core/session/detours/interceptLoggedOut'
import { startSession } from '@/core/session/start'
import { changeOwnPin } from '@/home/credentials/credentialDialogs'
import { dropSignOnsOfOthers } from '@/login/sso/requestToken'
import { startFollowUps } from '@/login/startFollowUps'
import { startDays } from '@/lib/dates/currentTime'
import { onInit } from '@/platform/onInit'
import { getAreaURL } from '@/shell/items/areaUrl'
import '@/shell/items/itemChanges'
import { startMenu } from '@/shell/menu/startMenu'
import { startNotifications } from '@/shell/notifications/startNotifications'
import { startPageFlags } from '@/shell/screen/pageFlags'
import { startReadingPlace } from '@/shell/screen/readingPlace'
import { startAnnoyBanner } from '@/shell/update/annoyBanner'
import { startHandoverIntent } from '@/posts/form/createHandover'
import { startCreateIntents } from '@/tasks/form/intents/createIntents'
import { followMoved } from '@/tasks/item/followMoved'
import { startCompositionGuard } from '@/ui/fields/composition'
import { startErrorsInSight } from '@/ui/fields/errorsInSight'
import { startMeantTaps } from '@/ui/gestures/meantTaps'
import { setLoadRule } from '@/ui/markup/loadRule'
import { startBrowserBack } from './browserBack'
import { connectPhone } from './connectPhone'
import { installRoutes } from './routes'
import { startFollowing } from './startFollowing'
import { startPage } from './startPage'
import { startUnsent } from './startUnsent'

/** The start-up steps in their order, and the wiring of the ports that lower layers declare. One line each. */
export function bootstrap(): void {
  startMeantTaps()
  // Vue Router runs global guards in the order they were added, so this one can refuse a Back step
  // before any later guard acts on it.
  startBrowserBack()
  installRoutes()
  // getAreaURL lives in the shell and is passed in, since appHistory belongs to the core below it.
  appHistory.start(getAreaURL)

  // The core, before anything sends a request.
  watchForUncaughtErrors()
  startDays()
  setLoadRule(mayLoad)
  // Both interceptors are registered ahead of startSession, so whatever the session requests
  // already passes through them.
  transport.intercept(followMoved)
  transport.intercept(interceptLoggedOut)
  onInit.prepare()

  // The session.
  startSession()

  // The shell.
  startPage()
  startPageFlags()
  startErrorsInSight()
  startReadingPlace()
  startCompositionGuard()
  startAnnoyBanner()
  startMenu()
  startNotifications()
  // NFC and deep links are set up at once here, while startPush waits for onInit.
  connectPhone()

  // The areas.
  startFollowUps()
  dropSignOnsOfOthers()
  // The PIN dialog is core code and gets the way to change a PIN from the home area.
  pinModal.setPinChanger(changeOwnPin)
  startSharedFiles()
  startCreateIntents()
  startFollowing()
  startUnsent()
  startHandoverIntent()
  startReports()
  startFigures()
}
