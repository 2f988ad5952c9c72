import { once } from 'node:events'
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import { chatSocketOf } from '../../demo-server/socket/chatSocket'
import type { Demo } from '../../demo-server/state'
import { Random } from './random'

interface Trip {
  request: IncomingMessage
  response: ServerResponse
  random: Random
  /** Hands the request to the server. */
  pass: () => void
}

const drop = ({ request }: Trip) => request.socket.destroy()

const answer = (status: number) => (trip: Trip) => {
  // The server may be at work on a request already when its gateway gives up.
  if (status === 504 && trip.random.chance(0.5)) passUnheard(trip, (end) => end(status))
  else trip.response.writeHead(status).end()
}

type End = (status: number, page?: string) => unknown

/** The server does what it is asked, and the phone hears nothing of it but what `say` tells. */
function passUnheard({ request, response, pass }: Trip, say?: (end: End) => unknown): void {
  const end = response.end.bind(response)
  const finish = () => {
    for (const name of response.getHeaderNames()) response.removeHeader(name)
    if (say) {
      say((status, page) => {
        response.writeHead(status)
        end(page)
      })
    } else {
      // Without a word, a browser sends a request again by itself if its connection was made ahead.
      response.writeHead(200, { 'Content-Length': 1 }).flushHeaders()
      request.socket.end()
    }
    return response
  }
  Object.assign(response, { write: () => true, end: finish })
  pass()
}

const LONGEST_DELAY_MS = 5000

/** What the line can do to a request. */
const mishaps = [
  {
    name: 'late',
    weight: 8,
    happen({ request, pass, random }: Trip) {
      // The words of a phone that has hung up meanwhile never came.
      const arrive = () => request.socket.destroyed || pass()
      setTimeout(arrive, random.next() ** 2 * LONGEST_DELAY_MS)
    },
  },
  { name: 'lost on the way there', weight: 4, happen: drop },
  { name: 'lost on the way back', weight: 8, happen: (trip: Trip) => passUnheard(trip) },
  { name: 'a 500', weight: 2, happen: answer(500) },
  { name: 'a 503', weight: 2, happen: answer(503) },
  { name: 'a 504', weight: 3, happen: answer(504) },
  {
    name: 'a 500 with a page after it was done',
    weight: 3,
    happen: (trip: Trip) => passUnheard(trip, (end) => end(500, '<h1>Internal Server Error</h1>')),
  },
]

/** What it can do to a signal of the chat, in milliseconds until each delivery. Those that overtake others are reordered. */
const signalMishaps = [
  { weight: 6, deliveries: [0] },
  { weight: 2, deliveries: [700] },
  { weight: 1, deliveries: [2500] },
  { weight: 2, deliveries: [0, 300] },
]

/** The share of requests that something happens to. A member waits for reads, which the app repeats by itself. */
const SHARES = { read: 0.08, write: 0.35 }
const isRead = (path: string) => /\.json|detail|get|listing|search|v2\/chat$|messages\/?$/i.test(path)

/** One phone's line to the server: an origin of its own, behind which lies the same server for all. */
export class Line {
  url = ''
  isRough = false
  isDown = false
  disturbed = 0
  /** Each step draws anew, so that a request that is sent more or less does not change all that follows. */
  step = ''
  private underWay = 0
  private lastEnd = 0
  private readonly counts = new Map<string, number>()
  private readonly gate = createServer((request, response) => this.take(request, response))

  constructor(
    private readonly server: Server,
    private readonly seed: string,
    private readonly note: (event: string) => void,
  ) {
    this.gate.on('upgrade', (...trip: unknown[]) => server.emit('upgrade', ...trip))
  }

  async open(): Promise<void> {
    await once(this.gate.listen(0, '127.0.0.1'), 'listening')
    const address = this.gate.address()
    if (typeof address === 'object' && address) this.url = `http://localhost:${address.port}/`
  }

  /** For how long nothing has been under way. */
  get restMs(): number {
    return this.underWay ? 0 : Date.now() - this.lastEnd
  }

  close(): void {
    this.gate.close()
    this.gate.closeAllConnections()
  }

  private take(request: IncomingMessage, response: ServerResponse): void {
    // On a connection that was used before, the browser would send a lost request again by itself.
    response.shouldKeepAlive = false
    this.underWay++
    response.once('close', () => {
      this.underWay--
      this.lastEnd = Date.now()
      if (response.statusCode === 401)
        this.note(`    ${request.method ?? ''} ${request.url ?? ''}: refused, since the session has ended`)
    })
    const pass = () => void this.server.emit('request', request, response)
    // The client's own files are on the phone.
    const isOfClient = !request.headers['x-quivora-app']
    if (this.isDown && !isOfClient) request.socket.destroy()
    else if (isOfClient || !this.isRough) pass()
    else this.disturb({ request, response, pass })
  }

  private disturb({ request, response, pass }: Omit<Trip, 'random'>): void {
    const path = (request.url ?? '').replace(/\?.*|\d+/g, '')
    const key = `${this.step} ${request.method ?? ''} ${path}`
    const count = (this.counts.get(key) ?? 0) + 1
    this.counts.set(key, count)
    const random = new Random(this.seed, key, count)
    if (!random.chance(isRead(path) ? SHARES.read : SHARES.write)) {
      pass()
      return
    }
    const mishap = random.weighted(mishaps)
    this.disturbed++
    this.note(`    ${request.method ?? ''} ${path}: ${mishap.name}`)
    mishap.happen({ request, response, random, pass })
  }
}

/** Has the chat's signals come late, twice or in another order while `isRough`. */
export function roughenSignals(demo: Demo, seed: string, isRough: () => boolean): void {
  const io = chatSocketOf(demo)
  const to = io.to.bind(io)
  const random = new Random(seed, 'signals')
  const emitTo = (rooms: string | string[]) => ({
    emit(signal: string, data: unknown) {
      for (const room of [rooms].flat()) {
        const { deliveries } = isRough() ? random.weighted(signalMishaps) : { deliveries: [0] }
        for (const delay of deliveries) setTimeout(() => to(room).emit(signal, data), delay)
      }
    },
  })
  Object.assign(io, { to: emitTo })
}
