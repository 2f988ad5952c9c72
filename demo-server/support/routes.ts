/*
 * Collects feedback and error batches in an inbox within the demo's state, and answers the request
 * for the support form with a small fixed page.
 */
import type { Api } from '../api'
import { defineState } from '../state'

interface Feedback {
  type: string
  t1: string
  t2: string
  attachments: string[]
}

/** What members and their phones have sent to the support team. */
export const supportInboxOf = defineState<{ feedback: Feedback[]; errorBatches: unknown[] }>(() => ({
  feedback: [],
  errorBatches: [],
}))

export function supportRoutes(api: Api): void {
  api.open.post('error/post', ({ body }) => {
    // Kept as it came, unread, hence the unknown[] of the inbox.
    supportInboxOf(api.demo).errorBatches.push(body.raw)
    return { success: true }
  })

  api.post('feedback/submit', ({ body, files }) => {
    // Of the files only the original names are kept, not the contents.
    supportInboxOf(api.demo).feedback.push({
      type: body.text('type'),
      t1: body.text('t1'),
      t2: body.text('t2'),
      attachments: files.map((file) => file.originalname),
    })
    return { success: true }
  })

  api.open.get('feedback/form', ({ response }) =>
    response.send('<!doctype html><title>Support</title><p>The real server shows its support form here.</p>'),
  )
}
