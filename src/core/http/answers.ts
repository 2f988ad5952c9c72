import { isRecord, toFlag } from '@/lib/wire'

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
  if (!isRecord(answer) || !toFlag(answer.success)) throw new RefusedError(answer)
  return answer
}

/** For endpoints that mention `success` only when they refuse. */
export function ensureNotRefused<Answer>(answer: Answer): Answer {
  if (isRefusal(answer)) throw new RefusedError(answer)
  return answer
}

/**
 * For reads whose list may be left out when it is empty. An answer with neither one of `fields` nor `success` is somebody
 * else's, a proxy's for one, and must not pass for "nothing here". `[]` is how the server writes an empty record.
 */
export function ensureHolds<Answer>(answer: Answer, ...fields: (keyof Answer & string)[]): Answer {
  ensureNotRefused(answer)
  const isOurs = isRecord(answer)
    ? [...fields, 'success'].some((field) => field in answer)
    : Array.isArray(answer)
  if (!isOurs) throw new Error(`The answer holds no ${fields.join(' or ')}`)
  return answer
}

/** Whether the answer may take the place of a stored one. */
export function isWorthStoring(answer: unknown): boolean {
  return isRecord(answer) ? !isRefusal(answer) && Object.keys(answer).length > 0 : answer !== null
}

export function isRefusal(answer: unknown): boolean {
  return isRecord(answer) && answer.success != null && !toFlag(answer.success)
}
