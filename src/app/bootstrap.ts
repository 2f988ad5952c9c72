import { router } from '@/core/navigation/router'
import { startSession } from '@/core/session/start'
import { onInit } from '@/platform/onInit'
import { routes } from './routes'
import { startPage } from './startPage'

/** The start-up steps in their order, and the wiring of the ports that lower layers declare. One line each. */
export function bootstrap(): void {
  for (const route of routes) router.addRoute(route)

  // The core, before anything sends a request.
  onInit.prepare()

  // The session.
  startSession()

  // The shell.
  startPage()

  // The areas.
}
