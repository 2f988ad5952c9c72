import { isRecord } from '@/lib/wire'

/** The server took the request but answered `success: false`. */
export class RefusedError extends Error {
  override readonly name = 'RefusedError'
  /** The answer's `error` text or code, "" when it gave none. */
  readonly reason: string

  constructor(readonly data: unknown) {
    const reason = isRecord(data) && typeof data.error === 'string' ? data.error : ''
    super(reason || 'The server refused the request')
    this.reason = reason
  }
}

/** For endpoints that confirm with `success`: anything else is a refusal. Use as `.then(ensureSuccess)`. */
export function ensureSuccess<Answer>(answer: Answer): Answer {
  if (!isRecord(answer) || !answer.success) throw new RefusedError(answer)
  return answer
}

/** For endpoints that mention `success` only when they refuse. */
export function ensureNotRefused<Answer>(answer: Answer): Answer {
  if (isRefusal(answer)) throw new RefusedError(answer)
  return answer
}

export function isRefusal(answer: unknown): boolean {
  return isRecord(answer) && answer.success === false
}
