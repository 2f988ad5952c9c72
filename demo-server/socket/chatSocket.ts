import { Server } from 'socket.io'
import type { Api } from '../api'
import { Fields } from '../fields'
import { LOOPBACK_ORIGIN } from '../otherOrigins'
import { sessionsOf } from '../session/sessions'
import { defineState } from '../state'

type Signals = Record<string, (data: unknown) => void>

/** The chat backend. Each connection knows its member and its login. */
export const chatSocketOf = defineState(
  // Upgrades on other paths are the development server's.
  () =>
    new Server<Signals, Signals, Signals, { userID: number; sessionID: string }>({
      serveClient: false,
      destroyUpgrade: false,
      cors: { origin: LOOPBACK_ORIGIN, credentials: true },
    }),
)

/** For browser tests: the members whose next connection is refused. */
export const nextRefusedOf = defineState(() => new Set<number>())

export function chatSocketRoutes({ demo, server }: Api): void {
  const io = chatSocketOf(demo).attach(server)
  server.on('close', () => io.engine.close())

  io.use((socket, next) => {
    const auth = new Fields(socket.handshake.auth)
    const session = sessionsOf(demo).get(auth.text('sessionID', ''))
    if (session?.xsrfToken !== auth.text('XSRF', '') || session.userID !== auth.number('userID', 0)) {
      next(new Error('no user logged in'))
      return
    }
    if (nextRefusedOf(demo).delete(session.userID)) {
      next(new Error('starting'))
      return
    }
    socket.data = { userID: session.userID, sessionID: session.ID }
    next()
  })
}
