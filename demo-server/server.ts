import { once } from 'node:events'
import { createServer, type Server } from 'node:http'
import type { Socket } from 'node:net'
import express, { type ErrorRequestHandler, type RequestHandler } from 'express'
import multer from 'multer'
import { createApi } from './api'
import { areas } from './areas'
import { allowOtherOrigins } from './otherOrigins'
import { Refusal } from './refusals'
import { optionsFromEnvironment, type Demo, type DemoOptions } from './state'

interface Setup extends Partial<DemoOptions> {
  /** 0 picks a free one. */
  port?: number
  /** Serves the client's own files, on the same origin as the API. */
  client: (server: Server) => RequestHandler | Promise<RequestHandler>
  /** Told of unknown endpoints, bad requests and crashed handlers. */
  onProblem: (problem: string) => void
}

export interface DemoServer {
  url: string
  demo: Demo
  close(): Promise<void>
}

export async function startDemoServer({
  port = 0,
  client,
  onProblem,
  ...options
}: Setup): Promise<DemoServer> {
  const demo: Demo = { options: { ...optionsFromEnvironment(), ...options } }
  const app = express()
  const server = createServer(app)
  const { api, router } = createApi(demo, server)
  for (const addRoutes of areas) addRoutes(api)

  app.set('query parser', 'extended')
  app.use(allowOtherOrigins, dropDoubledSlash, express.json({ limit: '20mb' }), multer().any())
  app.use(delay(demo), router)
  app.use(refuseUnknownEndpoint(onProblem), await client(server), answerFailure(onProblem))

  const sockets = new Set<Socket>()
  server.on('connection', (socket) => sockets.add(socket.on('close', () => sockets.delete(socket))))
  await once(server.listen(port, '127.0.0.1'), 'listening')
  const address = server.address()

  return {
    url: `http://localhost:${typeof address === 'object' && address ? address.port : port}/`,
    demo,
    async close() {
      server.close()
      for (const socket of sockets) socket.destroy()
      await once(server, 'close')
    },
  }
}

/** The base address ends in "/", and some paths are appended to it with a slash of their own. */
const dropDoubledSlash: RequestHandler = (request, _response, next) => {
  request.url = request.url.replace(/^\/+/, '/')
  next()
}

/** A slow line. The client's own files are on the phone. */
function delay({ options }: Demo): RequestHandler {
  return (request, _response, next) => {
    if (options.latency && request.get('X-Quivora-App')) setTimeout(next, options.latency)
    else next()
  }
}

function refuseUnknownEndpoint(onProblem: Setup['onProblem']): RequestHandler {
  return (request, response, next) => {
    if (!request.get('X-Quivora-App')) {
      next()
      return
    }
    onProblem(`Unknown endpoint: ${request.method} ${request.path}`)
    response.status(404).json({ success: false, error: 'unknown endpoint' })
  }
}

function answerFailure(onProblem: Setup['onProblem']): ErrorRequestHandler {
  return (error: unknown, request, response, _next) => {
    const refusal = error instanceof Refusal ? error : new Refusal(500, { success: false })
    // A phone that goes away in the middle of an upload is nobody's mistake.
    if ([400, 500].includes(refusal.status) && !request.socket.destroyed) {
      const detail = error instanceof Error && error !== refusal ? error.stack : refusal.message
      onProblem(`${request.method} ${request.path}: ${detail ?? ''}`)
    }
    response.status(refusal.status).json(refusal.body)
  }
}
