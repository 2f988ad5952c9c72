import type { Server } from 'node:http'
import { Router, type Request, type Response } from 'express'
import { Fields } from './fields'
import { tellWhatIsOut } from './notifications/onceOut'
import { inOtherForms } from './otherForms'
import { signalsFor } from './signals'
import type { Demo } from './state'

export interface OpenCall {
  body: Fields
  query: Fields
  params: Fields
  /** The parts of a multipart body that are files. */
  files: Express.Multer.File[]
  request: Request
  response: Response
}

/** Who sent a request, and for which zub. */
export interface Caller {
  userID: number
  zubID: number
}

export type Call = OpenCall & Caller

/** What it returns is the JSON answer, unless it has answered through `response` itself. */
type Handler<Context> = (call: Context) => unknown

/** Paths are Express patterns without the leading slash. A parameter whose name ends in "ID" takes digits only. */
type Methods<Context> = Record<
  'get' | 'post' | 'put' | 'patch' | 'delete',
  (path: string, handler: Handler<Context>) => void
>

/** What an area adds its endpoints to. They need a login session, except those under `open`. */
export interface Api extends Methods<Call> {
  demo: Demo
  server: Server
  open: Methods<OpenCall>
  /** Sets the session check, which throws a `Refusal` for a request that may not pass. */
  identifyWith(identify: (call: OpenCall) => Caller): void
}

export function createApi(demo: Demo, server: Server): { api: Api; router: Router } {
  const router = Router()
  let identify: (call: OpenCall) => Caller = () => {
    throw new Error('No session check is set')
  }

  function methods<Context>(toContext: (call: OpenCall) => Context): Methods<Context> {
    const add = (method: keyof Methods<Context>) => (path: string, handler: Handler<Context>) => {
      router[method](`/${path}`, async (request, response, next) => {
        if (!hasDecimalIds(request)) {
          next()
          return
        }
        tellWhatIsOut(demo)
        const answer = await handler(toContext(callOf(request, response)))
        if (response.headersSent) return
        response.set(signalsFor(demo, request))
        response.json(demo.options.inOtherForms ? inOtherForms(answer) : answer)
      })
    }
    return { get: add('get'), post: add('post'), put: add('put'), patch: add('patch'), delete: add('delete') }
  }

  const api: Api = {
    ...methods((call) => ({ ...call, ...identify(call) })),
    demo,
    server,
    open: methods((call) => call),
    identifyWith: (check) => {
      identify = check
    },
  }
  return { api, router }
}

function hasDecimalIds({ params }: Request): boolean {
  return Object.entries(params).every(([name, value]) => !name.endsWith('ID') || /^\d+$/.test(String(value)))
}

function callOf(request: Request, response: Response): OpenCall {
  return {
    body: new Fields(request.body),
    query: new Fields(request.query),
    params: new Fields(request.params),
    files: Array.isArray(request.files) ? request.files : [],
    request,
    response,
  }
}
