import { isRecord } from '@/lib/wire'
import type { Query } from '@/lib/objectToQueryString'

export interface RequestOptions {
  params?: Query
  headers?: Record<string, string>
  /** JSON unless said otherwise. */
  responseType?: 'json' | 'text' | 'blob'
  signal?: AbortSignal
  /** "error" fails a redirected request, whose headers would otherwise go on to wherever it leads. */
  redirect?: 'error'
  /** Lets a small request outlive the page. */
  keepalive?: boolean
  /** Told how much of the body has been sent, from 0 to 1. */
  onProgress?: (fraction: number) => void
}

/** Everything needed to send a request again. The session headers are added at each sending. */
export interface HttpRequest extends RequestOptions {
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'
  url: string
  /** Sent as JSON, or as a multipart body when it is `FormData`. */
  data?: unknown
  /** After that, it is given up: it must not arrive once the member has gone on. Without it, there is no limit. */
  longestMs?: number
}

export interface HttpAnswer<Body = unknown> {
  status: number
  data: Body
  headers: Headers
}

/** The status of a request that got no answer: no network, or aborted. */
export const NO_ANSWER = -1

/** A request that failed. Its message names only method, path, status and error, so it is safe to log. */
export class HttpFailure extends Error implements HttpAnswer {
  override readonly name = 'HttpFailure'
  readonly status: number
  readonly data: unknown
  readonly headers: Headers
  readonly #config: HttpRequest

  constructor(config: HttpRequest, answer?: HttpAnswer) {
    const status = answer?.status ?? NO_ANSWER
    const error = textField(answer?.data, 'error')
    super(`${config.method} ${config.url.replace(/\?.*/, '')} failed with ${status} ${error}`.trim())
    this.status = status
    this.data = answer?.data ?? null
    this.headers = answer?.headers ?? new Headers()
    this.#config = config
  }

  /** Private behind a getter: it may hold a password, and must stay out of anything that serialises the failure. */
  get config(): HttpRequest {
    return this.#config
  }

  get isAborted(): boolean {
    return this.#config.signal?.aborted ?? false
  }

  /** A text field of the answer's body, "" when there is none. */
  field(name: string): string {
    return textField(this.data, name)
  }
}

function textField(body: unknown, name: string): string {
  const value = isRecord(body) ? body[name] : undefined
  return typeof value === 'string' ? value : ''
}
