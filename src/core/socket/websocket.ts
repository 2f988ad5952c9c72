import type { Socket } from 'socket.io-client'
import { getCurrentScope, onScopeDispose } from 'vue'
import { ajax } from '@/core/http/ajax'
import { apiBase } from '@/core/http/apiBase'
import { loginProcess } from '@/core/session/loginProcess'
import { userCore } from '@/core/session/userCore'
import { detached } from '@/lib/detached'
import { rootBus } from '@/lib/rootBus'
import { uuid } from '@/lib/uuid'
import { chatBackendOf } from './chatBackend'

/** What the socket delivers, by name. The chat adds its own signals by module augmentation. */
export interface SocketSignals {
  /** Also after each reconnection. */
  connect: []
  connect_error: [error: Error]
  disconnect: [reason: string]
}

interface Listener {
  eventName: string
  callback: Parameters<Socket['onAny']>[0]
}

const SHORTEST_PAUSE_MS = 5000
const PAUSE_SPREAD_MS = 10_000

const listeners = new Map<string, Listener>()
let socket: Socket | undefined
let opening: Promise<Socket> | undefined
let disconnect: (() => void) | undefined

async function createSocket(): Promise<Socket> {
  const { io } = await import('socket.io-client')
  const base = apiBase.get()
  const { address, withCredentials } = chatBackendOf(base)
  return (socket = io(address, {
    autoConnect: false,
    reconnection: false,
    withCredentials,
    // Asked for at each connection: the member may have logged in again.
    auth: (give) => give({ userID: userCore.get().ID, sessionID: ajax.getSI(), XSRF: ajax.getXSRF() }),
    query: {
      appOrigin: base.replace(/\/$/, ''),
      'X-Zub': ajax.getCurrentZub(),
      skipPreload: true,
      skipChatsPreload: true,
      skipAutoJoin: true,
    },
  }))
}

/** Waits for the login, without which the server would refuse. A failure is tried again by the next listener. */
function open(): Promise<Socket> {
  return (opening ??= loginProcess()
    .then(createSocket)
    .catch((error: unknown) => {
      opening = undefined
      throw error
    }))
}

/**
 * Keeps the connection up until the returned function is called. The library's own reconnection would give up when the server
 * ends a connection or refuses one, as it does while it restarts.
 */
function stayConnected(socket: Socket): () => void {
  /** Set while no attempt is under way. */
  let nextTry: ReturnType<typeof setTimeout> | undefined

  function connectIn(pause: number): void {
    clearTimeout(nextTry)
    nextTry = setTimeout(() => {
      nextTry = undefined
      socket.connect()
    }, pause)
  }
  // By chance, so that a hotel's phones do not all come at once.
  const connectLater = () => connectIn(SHORTEST_PAUSE_MS + Math.random() * PAUSE_SPREAD_MS)
  const connectSoon = () => nextTry && connectIn(1000)

  socket.on('disconnect', connectLater).on('connect_error', connectLater).connect()
  const offs = [
    rootBus.on('readAnew', connectSoon),
    rootBus.on('online', (isOnline) => isOnline && connectSoon()),
  ]
  return () => {
    offs.forEach((off) => off())
    socket.off('disconnect', connectLater).off('connect_error', connectLater).disconnect()
    clearTimeout(nextTry)
  }
}

function removeListener(listenerID: string): void {
  const listener = listeners.get(listenerID)
  if (!listener) return
  listeners.delete(listenerID)
  socket?.off(listener.eventName, listener.callback)
  if (listeners.size > 0) return

  disconnect?.()
  disconnect = undefined
}

/** Called while a component is being set up, the listener ends with it. */
async function addListener<Name extends keyof SocketSignals>(
  eventName: Name,
  handler: (...data: SocketSignals[Name]) => void,
): Promise<string> {
  const listenerID = uuid.generate()
  // Wrapped, so that one handler can be added twice and removed once.
  const listener: Listener = { eventName, callback: (...data: SocketSignals[Name]) => handler(...data) }
  listeners.set(listenerID, listener)
  if (getCurrentScope()) onScopeDispose(() => removeListener(listenerID))

  const opened = await open().catch((error: unknown) => {
    removeListener(listenerID)
    throw error
  })
  if (!listeners.has(listenerID)) return listenerID

  opened.on(listener.eventName, listener.callback)
  detached(() => (disconnect ??= stayConnected(opened)))
  return listenerID
}

/** The one connection to the chat backend. It is open for as long as anybody listens. */
export const websocket = {
  addListener,

  /** For reloading what was missed while the connection was down. */
  addReconnectionListeners: (handler: () => void): Promise<string> => addListener('connect', handler),

  getConnectionStatus: (): boolean => socket?.connected ?? false,

  /** Dropped while there is no connection, and perhaps on a busy one. */
  emitVolatileEvent(eventName: string, data: unknown): void {
    if (socket?.connected) socket.volatile.emit(eventName, data)
  },
}
