import { ajax } from '@/core/http/ajax'
import { ensureSuccess } from '@/core/http/answers'

export type FeedbackType = 'question' | 'error' | 'improve'

export interface Feedback {
  type: FeedbackType
  t1: string
  t2: string
  attachments: readonly File[]
}

/** What the support page for visitors fills in: the page in question, the captcha and a name. */
const visitorFields = {
  submitUrl: '',
  submitContent: '',
  phrase: '',
  username: '',
  allowHtmlSubmission: 'false',
}

export const feedbackApi = {
  async submitFeedback(
    { t1, t2, type, attachments }: Feedback,
    onProgress?: (fraction: number) => void,
  ): Promise<void> {
    const form = new FormData()
    for (const [name, value] of Object.entries({ t1, t2, type, ...visitorFields })) form.append(name, value)
    for (const file of attachments) form.append('attachments[]', file)
    ensureSuccess(await ajax('feedback/submit', { onProgress }).post(form))
  },

  /** The captcha with which a visitor's feedback is checked. A member's session stands in for it. */
  retrieveCaptcha: (): Promise<unknown> => ajax('/feedback/captcha').get(),
  getCaptchaPhraseResult: (phrase: string): Promise<unknown> =>
    ajax('/feedback/captcha-result').post({ phrase }),
}
