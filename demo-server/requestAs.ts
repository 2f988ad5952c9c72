import type { DemoServer } from './server'
import { openSession } from './session/sessions'

/** For tests without a browser: sends a request as a member's phone does, and gives the answer as text. */
export async function requestAs(
  { url, demo }: DemoServer,
  userID: number,
  path: string,
  body?: object,
): Promise<string> {
  const { ID, xsrfToken } = openSession(demo, userID)
  const headers = {
    'Content-Type': 'application/json',
    'X-Quivora-App': '1',
    'X-Si': ID,
    'X-XSRF-TOKEN': xsrfToken,
  }
  const request = body ? { method: 'POST', headers, body: JSON.stringify(body) } : { headers }
  return (await fetch(url + path, request)).text()
}
