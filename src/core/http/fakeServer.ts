import { vi } from 'vitest'
import { apiBase } from './apiBase'

export interface SeenRequest {
  method: string
  /** Without the base address, with the query. */
  path: string
  headers: Headers
  body: unknown
  /** Aborted once nobody waits for the answer. */
  signal?: AbortSignal | null
}

/** The answer's body, or a `Response` for another status. Throwing is a dropped connection. */
type Responder = (request: SeenRequest) => unknown

/** For unit tests: replaces the network and returns the growing list of the requests sent. */
export function fakeServer(respond: Responder): SeenRequest[] {
  const seen: SeenRequest[] = []
  vi.stubGlobal('fetch', async (url: string, { method = 'GET', headers, body, signal }: RequestInit = {}) => {
    const request: SeenRequest = {
      method,
      path: url.replace(apiBase.get(), ''),
      headers: new Headers(headers),
      body: typeof body === 'string' ? JSON.parse(body) : body,
      signal,
    }
    seen.push(request)
    const answer = await respond(request)
    return answer instanceof Response ? answer : Response.json(answer ?? null)
  })
  return seen
}
