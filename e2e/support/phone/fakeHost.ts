import type { Page } from '@playwright/test'
import { Inbox } from './Inbox'

interface HostRequest {
  requestId: string
  accessToken: string | null
  action: string
  payload: unknown
}

declare global {
  interface Window {
    postToFakeHost(text: string): Promise<void>
  }
}

/** Embeds the page in a native host app. Call it before the first navigation. */
export async function attachHost(page: Page) {
  const requests = new Inbox<HostRequest>()
  await page.exposeFunction('postToFakeHost', (text: string) => requests.add(JSON.parse(text) as HostRequest))
  await page.addInitScript(() => {
    Object.assign(window, { nativeHost: { postMessage: (text: string) => void window.postToFakeHost(text) } })
  })

  const send = (message: object) =>
    page.evaluate(
      (data) => void document.dispatchEvent(new MessageEvent('message', { data })),
      JSON.stringify(message),
    )

  return {
    /** Waits for the oldest unanswered request of an action. Requests may be answered in any order. */
    async nextRequest(action: string) {
      const request = await requests.take(action, (entry) => entry.action === action)
      const { requestId } = request
      return {
        ...request,
        answer: (response?: unknown) => send({ requestId, action, success: true, response }),
        fail: (error?: unknown) => send({ requestId, action, success: false, error }),
      }
    },

    /** A tag that the host has read unasked. `address` is what a smart tag carries, without its "https://". */
    touchTag: (id: number[], address?: string, facts: object = {}) =>
      send({
        requestId: '',
        action: 'SCAN_NFC',
        success: true,
        response: { ...facts, id, ndefMessage: address ? [{ type: 'U', payload: `\u0004${address}` }] : [] },
      }),
  }
}
