import { abortedWith } from '@/lib/abortedWith'
import { objectToQueryString } from '@/lib/objectToQueryString'
import { within } from '@/lib/within'
import { fetchWithProgress } from './fetchWithProgress'
import { HttpFailure, type HttpAnswer, type HttpRequest } from './request'
import { sessionHeaders, sessionValues } from './sessionHeaders'

export interface Interceptor {
  onSend?(request: HttpRequest): void
  /** `sentAt` is when the request went out, by `performance.now()`. */
  onAnswer?(answer: HttpAnswer, sentAt: number): void
  /**
   * Returns the outcome that replaces the failure. Nothing, or a rejection with that very failure, passes it on. `sessionID` is the
   * session that the request was sent in, which may have been followed by another one.
   */
  onFailure?(failure: HttpFailure, sessionID: string | undefined): Promise<HttpAnswer> | undefined
}

const interceptors: Interceptor[] = []
/** That of the write whose request is being made. */
let limitMs: number | undefined

/** The one road to the server. Screens use it through `ajax`. */
export const transport = {
  /** The interceptor added last sees an answer first. Returns the function that removes it. */
  intercept(interceptor: Interceptor): () => void {
    interceptors.unshift(interceptor)
    return () => void interceptors.splice(interceptors.indexOf(interceptor), 1)
  },

  /** The limit is that of the request with which `send` begins, and of no other that leaves the phone meanwhile. */
  sendWithin<Answer>(longestMs: number | undefined, send: () => Promise<Answer>): Promise<Answer> {
    const outer = limitMs
    limitMs = longestMs
    try {
      return send()
    } finally {
      limitMs = outer
    }
  },

  /** Rejects with an `HttpFailure`. There is no retry, and no time limit but that of `sendWithin`. */
  async send(request: HttpRequest): Promise<HttpAnswer> {
    const { sessionID } = sessionValues
    const sentAt = performance.now()
    if (request.method !== 'GET') request.longestMs ??= limitMs
    for (const interceptor of interceptors) interceptor.onSend?.(request)
    const outcome = (await exchangeInTime(request)) ?? new HttpFailure(request)
    if (outcome instanceof HttpFailure) return recover(outcome, sessionID)
    for (const interceptor of interceptors) interceptor.onAnswer?.(outcome, sentAt)
    return outcome
  },
}

async function recover(failure: HttpFailure, sessionID: string | undefined): Promise<HttpAnswer> {
  // Others come and go while one has its way.
  for (const interceptor of [...interceptors]) {
    const replacement = interceptor.onFailure?.(failure, sessionID)
    if (!replacement) continue
    const answer = await replacement.catch((reason: unknown) => {
      if (reason !== failure) throw reason
    })
    if (answer) return answer
  }
  throw failure
}

/** Gives nothing if there is no answer, or none in time. */
async function exchangeInTime(request: HttpRequest): Promise<HttpAnswer | HttpFailure | undefined> {
  const controller = abortedWith(request.signal)
  const answer = exchange(request, controller.signal).catch(() => undefined)
  // A file takes its time on a slow line.
  const longestMs = request.data instanceof FormData ? undefined : request.longestMs
  const outcome = await (longestMs ? within(longestMs, answer) : answer)
  if (!outcome) controller.abort()
  return outcome
}

async function exchange(request: HttpRequest, signal: AbortSignal): Promise<HttpAnswer | HttpFailure> {
  const response = await sendOnce({ ...request, signal })
  const { status, headers, ok } = response
  if (ok && request.responseType === 'blob' && !isMessage(headers)) {
    return { status, headers, data: await response.blob() }
  }

  const text = await response.text()
  if (ok && request.responseType === 'text') return { status, headers, data: text }

  const { data, isMalformed } = parseBody(text)
  const isAnswer = ok && !isMalformed && request.responseType !== 'blob'
  return isAnswer ? { status, headers, data } : new HttpFailure(request, { status, headers, data })
}

/** In place of a file: the server's refusal, which comes with status 200 too, or the login page of the hotel's wifi. */
function isMessage(headers: Headers): boolean {
  const type = headers.get('Content-Type') ?? ''
  return /^(application\/json|text\/html)\b/i.test(type) && !headers.has('Content-Disposition')
}

function sendOnce({
  method,
  url,
  params,
  data,
  headers,
  signal,
  redirect,
  keepalive,
  onProgress,
}: HttpRequest): Promise<Response> {
  const query = objectToQueryString(params ?? {})
  const address = query ? `${url}${url.includes('?') ? '&' : '?'}${query}` : url
  const isJson = data !== undefined && !(data instanceof FormData)
  const init = {
    method,
    signal,
    redirect,
    keepalive,
    body: isJson ? JSON.stringify(data) : data,
    headers: { ...sessionHeaders(url), ...(isJson && { 'Content-Type': 'application/json' }), ...headers },
  }
  return onProgress ? fetchWithProgress(address, init, onProgress) : fetch(address, init)
}

function parseBody(text: string): { data: unknown; isMalformed?: boolean } {
  try {
    return { data: JSON.parse(text) }
  } catch {
    // A plain word is an answer. Cut-off JSON, or the login page of the hotel's wifi, is not.
    return { data: text, isMalformed: /^\s*[{[<]/.test(text) }
  }
}
