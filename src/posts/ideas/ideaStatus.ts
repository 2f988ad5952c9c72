import { ajax } from '@/core/http/ajax'
import { ensureNotRefused } from '@/core/http/answers'
import { htmlToText } from '@/ui/markup/inert'
import type { PostRecord } from '../post/postRecord'

/** What the server gives a new idea's first state as its reason. */
const INITIAL = 'initial status'

/** The text that came with the idea's last change of state. */
export function reasonOf({ status }: Pick<PostRecord, 'status'>): string {
  return !status || status.reason === INITIAL ? '' : status.reason
}

/** A picture says something too. */
export const isBlank = (markup: string): boolean => !/<img\b/i.test(markup) && !htmlToText(markup).trim()

export const submitNewStatus = (ideaID: number, newStatus: string, reason: string) =>
  ajax('ideas/submitNewStatus').post({ ideaID, newStatus, reason }).then(ensureNotRefused)
