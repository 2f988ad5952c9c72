import { isRecord } from '@/lib/wire'
import { ajax } from '../http/ajax'
import { HttpFailure } from '../http/request'
import { userCore } from '../session/userCore'

const WINDOW = 300_000

interface Report {
  text: string
  info?: unknown
  description?: string
}

const reports = new Map<string, { data: Report; count: number }>()
let windowEnd = Date.now() + WINDOW

/** A failed request is reduced to its message: its configuration may hold a password. */
const withoutSecrets = (_key: string, value: unknown) =>
  value instanceof HttpFailure ? value.message : value

function toJson(value: unknown): string {
  try {
    return JSON.stringify(value, withoutSecrets)
  } catch {
    return String(value)
  }
}

function toReport(error: unknown, text: string, extra: unknown): Report {
  const { stack, message } = isRecord(error) ? error : { stack: undefined, message: error }
  const details = typeof error === 'string' ? error : error == null ? '' : toJson(stack ?? error)
  const info = details + (extra === undefined ? '' : toJson(extra))
  return { text, info: info || undefined, description: typeof message === 'string' ? message : undefined }
}

async function sendBatch(): Promise<void> {
  const info = [...reports.values()]
  reports.clear()
  windowEnd = Date.now() + WINDOW
  await ajax('error/post').post({
    text: 'frontend_errors',
    description: `Cached frontend errors, sessionID: [redacted], userID: ${userCore.get().ID || 'unknown'}`,
    info,
  })
}

export const errorReporter = {
  /**
   * Notes an error under a short text that names its place. Like errors are counted, and the first report after
   * five minutes sends them all. A batch that cannot be sent is dropped.
   */
  report(error: unknown, text: string, info?: unknown): void {
    const data = toReport(error, text, info)
    const key = JSON.stringify(data)
    reports.set(key, { data, count: (reports.get(key)?.count ?? 0) + 1 })
    if (Date.now() >= windowEnd) sendBatch().catch((failure: unknown) => console.error(String(failure)))
  },
}
